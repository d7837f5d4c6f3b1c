// The light arch and the board below the stands: lanes, running people and a pulse in time with the music.
#property texture _RunnerFilm Clear        // eight pictures of the instructor: brightness and shape
#property texture _ViewerFilm Clear
#property float _Beat 0                 // 1 on the beat, falling to 0
#property color _ScreenColor 2F7FF0
#property color _ScreenAccent FFFFFF
#property color _HisColor FFFFFF
#property color _ViewerColor FFE11F
#property float _ScreenStrength 0.25    // brightness of the film
#property float _ScreenSurface 0.75     // daylight on the screen
#property float _ScreenHis 0            // 1: the screen takes the instructor's colour
#property float _Runners 0              // 1: they run
#property float _Lanes 4
#property float _RunnerGap 7.2          // metres from one runner to the next
#include "Stage/Layers"
#include "Stage/Air"
#cull Off
#queue 2200

// "on" counts metres along the screen; 0 to 1 across.
#include "Stage/Standing"
const float SIZE = 1.15;

// How far a place lies behind a runner, in metres along the screen (0 = his heels, negative = he himself).
float behind(float lead) { return _RunnerGap * fract((_Time * 1.7 + lead - on.x) / _RunnerGap) - SIZE; }

// He fills the whole width of the screen; eight pictures make one double step.
vec2 runner(sampler2D film, float way, float phase)
{
    if (way > 0.0) return vec2(0.0);
    float cell = floor(fract(_Time * 1.4 + phase) * 8.0), across = clamp(-way / SIZE, 0.01, 0.99);
    float level = log2(max(1.0, fwidth(on.x) / SIZE * 200.0));   // chosen here: at cell borders the card would choose wrongly
    return textureLod(film, vec2((cell + across) / 8.0, clamp(on.y, 0.01, 0.99)), level).ra;
}

// Two lanes glow behind each runner and fade out.
float trail(float way, float lanesFrom)
{
    float height = (on.y - lanesFrom) * 2.0;
    return smoothstep(0.0, 0.2, height) * (1.0 - smoothstep(0.8, 1.0, height)) * smoothstep(-0.6 * SIZE, 0.0, way) * exp(-max(way, 0.0) * 0.75);
}

// Mixed directly, yellow light on a blue screen turns grey; so the screen darkens before the colour comes.
vec3 paintOver(vec3 film, vec3 light, float share) { return film * (1.0 - smoothstep(0.0, 0.4, share)) + light * share; }

// A figure of light in three tones of one colour: lines, shade, lit.
vec3 drawn(vec3 film, vec3 light, vec2 figure)
{
    vec3 tone = mix(light * 0.22, light * 0.9, smoothstep(0.12, 0.30, figure.x));
    return mix(film, mix(tone, light * 0.6 + 0.55, smoothstep(0.38, 0.70, figure.x)), figure.y);
}

void main()
{
    float lane = on.y * _Lanes, soft = fwidth(lane) * 1.2;
    float line = 1.0 - smoothstep(0.045, 0.045 + soft, abs(fract(lane + 0.5) - 0.5));
    // Light runs along the lanes, each a little ahead of the next.
    float wave = fract(on.x / 7.0 - _Time * 0.28 + floor(lane) * 0.13), comet = pow(wave, 6.0) * (1.0 - smoothstep(0.96, 1.0, wave));
    vec3 base = mix(_ScreenColor.rgb, _HisColor.rgb, _ScreenHis);
    vec3 film = base * (0.34 + 0.30 * _Beat + 0.9 * comet) + _ScreenAccent.rgb * line * (0.55 + 0.5 * _Beat);
    if (_Runners > 0.0 && _Lanes > 1.0)
    {
        // The viewer runs on the inner lanes, one length ahead of the instructor.
        float instructor = behind(0.0), viewer = behind(1.3);
        film = paintOver(film, _HisColor.rgb * 0.9, trail(instructor, 0.5));
        film = paintOver(film, _ViewerColor.rgb * 0.9, trail(viewer, 0.0));
        film = drawn(film, _HisColor.rgb, runner(_RunnerFilm, instructor, 0.5));
        film = drawn(film, _ViewerColor.rgb, runner(_ViewerFilm, viewer, 0.0));
    }
    // What a show lets run along it.
    film += layers(on).rgb * 1.6;
    // From near, single lamps can be seen.
    vec2 lamp = abs(fract(on * vec2(28.0, 22.0)) - 0.5);
    float dots = mix(1.0, (1.0 - smoothstep(0.3, 0.5, max(lamp.x, lamp.y))) * 1.35, clamp(1.0 - fwidth(on.x) * 220.0, 0.0, 1.0));
    // The instructor's hands are before its lower parts: there it holds back.
    film *= mix(0.7, 1.0, smoothstep(0.6, 3.4, place.y));
    vec3 surface = mix(base * 0.9, vec3(0.9), line) * _ScreenSurface;
    result = vec4(throughAir(surface + film * dots * _ScreenStrength, place, 0.5), 0.0);
}
