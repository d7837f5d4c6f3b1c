// Light that plays on the floor while a song leads the stage. It is drawn from above into a small picture that the floor reads.
#property float _Pattern 0          // 1 waves, 2 spokes, 3 puddles, 4 tiles
#property float _PlayStrength 0
#property float _Beats 0            // of the song
#property color _ShowColor 7FC4FF
#property color _SecondColor BFE2FF
#cull Off

#pass Surface
varying vec2 place;                 // from the instructor: to the viewer's left, and towards him
#vertex
void main()
{
    vec4 at = toWorld() * vec4(position, 1.0);
    place = at.xz;
    gl_Position = _ViewProjection * at;
}
#fragment
float chance(vec2 seed) { return fract(sin(dot(seed, vec2(12.9898, 78.233))) * 43758.5453); }

vec3 either(float number) { return mix(_ShowColor.rgb, _SecondColor.rgb, mod(floor(number), 2.0)); }

// One leaves the painted bend with every beat and is under way for two.
vec3 waves()
{
    vec3 light = vec3(0.0);
    for (int i = 0; i < 2; i++)
    {
        float age = (fract(_Beats) + float(i)) / 2.0, behind = mix(1.5, 8.5, age) - length(place);
        float wave = behind > 0.0 ? exp(-behind * 2.6) : exp(-behind * behind * 50.0);
        light += either(_Beats - float(i)) * wave * (1.0 - age) * (1.0 - age) * 0.6;
    }
    return light;
}

// They turn slowly around him and light up on the beat.
vec3 spokes()
{
    float away = length(place), spoke = atan(place.x, place.y) / 6.2831853 * 12.0 + _Beats * 0.25;
    float shape = (1.0 - smoothstep(0.20, 0.30, abs(fract(spoke) - 0.5))) * smoothstep(1.6, 2.6, away) * exp(-0.16 * away);
    return either(spoke) * shape * (0.14 + 0.26 * exp(-2.5 * fract(_Beats)));
}

// Drops fall on the track behind him, two with every beat.
vec3 puddles()
{
    vec3 light = vec3(0.0);
    for (int i = 0; i < 4; i++)
    {
        float time = _Beats / 2.0 + float(i) / 4.0, age = fract(time), drop = floor(time) * 4.0 + float(i);
        vec2 middle = vec2(chance(vec2(drop, 1.0)) * 9.0 - 4.5, -1.0 - 8.0 * chance(vec2(drop, 2.0)));
        float behind = age * 2.6 - distance(place, middle);
        light += _SecondColor.rgb * exp(-behind * behind * 40.0) * (1.0 - age) * (1.0 - age) * 0.9;
    }
    return light;
}

// Pieces of the lanes beside and behind his own; others with every beat.
vec3 tiles()
{
    vec2 tile = vec2(floor(place.x / 1.22 + 0.5), floor(place.y / 1.83));
    vec2 inside = abs(fract(vec2(place.x / 1.22 + 0.5, place.y / 1.83)) - 0.5);
    float lit = step(0.62, chance(tile + floor(_Beats))) * step(0.5, abs(tile.x) + step(place.y, -3.6));
    return either(tile.x + tile.y) * lit * (1.0 - smoothstep(0.40, 0.48, max(inside.x, inside.y))) * (0.10 + 0.35 * exp(-2.0 * fract(_Beats)));
}

void main()
{
    int pattern = int(_Pattern + 0.5);
    vec3 light = pattern == 1 ? waves() : pattern == 2 ? spokes() : pattern == 3 ? puddles() : pattern == 4 ? tiles() : vec3(0.0);
    result = vec4(light * _PlayStrength, 0.0);
}
