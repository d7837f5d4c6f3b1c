// Drawn spectators, each a card that chooses its pose on the beat, with a glow stick in the hands of many. The builder's sheet of spectators
// tells what its colours mean, its places of the crowd what the vertices have.
#property texture _MainTex Clear
#property vector[72] _CellUV
#property float _CellCount 72
#property float _CellIndex 0             // what they do
#property float _RandomTimingRange 2     // how late they may be, in sevenths of a beat
#property vector[8] _GlowStickColors
#property float _GlowStickIntensity 1
#property float _Brightness 1
#property color _Color FFFFFF
#property vector _HeightDarknessFactor 0 1 0 0
#property vector _DepthDarknessFactor 1 1 1 1
#property matrix[60] _RotationAnimation  // how glow sticks lean in their hands, once through
#property float _AnimationDataCount 60
#property float _AnimationIndex 0
#property float _FrameDiffRate 0
#property float _SpeedDiffRate 0
#property color _PeopleColor 1B2468
#property color _SecondColor BFE2FF
#keywords ENABLE_GLOW_STICK
#include "Stage/Lights"
#include "Stage/Air"
#include "Stage/CrowdMoves"
#cull Off
// Drawn with the solid things, so that a lens blurs the people as it does the stands.
#queue 2492
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec2 at, on;
flat varying vec4 cell;
flat varying int kind;                   // of his light: a stick, a ring, a heart
flat varying vec3 hair, cloth, skin, left, right, edgeLeft, edgeRight, dark, air, stick, hand;
#vertex
// Half width and height of what is drawn in each pose: clear pixels cost as much as others. Then where the hand is, and how a stick leans in it.
const vec2 SIZE[6] = vec2[6](vec2(0.36, 1.28), vec2(0.38, 1.24), vec2(0.40, 1.50), vec2(0.44, 1.50), vec2(0.46, 1.58), vec2(0.36, 1.28));
const vec3 HAND[6] = vec3[6](vec3(0.17, 0.74, -0.35), vec3(0.24, 0.87, 0.15), vec3(0.05, 1.39, 0.0), vec3(0.33, 1.35, 0.05), vec3(0.37, 1.38, 0.18), vec3(0.17, 0.72, -0.3));
void main()
{
    float own = uv1.x, mirrored = sign(uv0.w), near = uv1.w;
    int holds = int(abs(uv0.w) - 0.5);
    kind = holds / 8;
    holds %= 8;
    vec3 act = act(int(_CellIndex + 0.5), own, 0.07 * _RandomTimingRange, vec2(position.x, uv1.y));
    int pose = int(act.x + 0.5);
    vec2 size = SIZE[pose];
    hand = HAND[pose];
    stick = vec3(0.0);
#ifdef ENABLE_GLOW_STICK
    if (holds > 0)
    {
        int now = wrapped(_AnimationIndex * (1.0 - _SpeedDiffRate * own) - _FrameDiffRate * own * _AnimationDataCount, _AnimationDataCount);
        vec2 up = (_RotationAnimation[now] * vec4(0.0, 1.0, 0.0, 0.0)).xy;
        hand.z += mirrored * atan(up.x, up.y);
        size = max(size, vec2(hand.x + 0.2 + 0.3 * abs(sin(hand.z)), hand.y + 0.1 + 0.4 * max(cos(hand.z), 0.0)));
        float calm = (1.0 - 0.8 * _CrowdMood.x) * (1.0 + 0.6 * _CrowdMood.y);
        stick = (holds % 3 == 0 ? _HisColor.rgb : _GlowStickColors[holds].rgb) * _GlowStickIntensity * near * calm;
    }
#endif
    at = vec2(uv0.x * size.x, uv0.y * size.y);
    cell = _CellUV[pose * 12 + int(uv0.z + 0.5)];
    on = cell.xy + vec2(mirrored * at.x + 0.5, at.y / 1.6) * cell.zw;
    at.x *= mirrored;
    vec3 stand = (toWorld() * vec4(position, 1.0)).xyz, aside = normalize(cross(vec3(0.0, 1.0, 0.0), stand - _CameraPosition));
    vec3 place = stand + (aside * (mirrored * at.x + act.y * at.y) + vec3(0.0, at.y + act.z * smoothstep(0.0, 0.3, uv0.y + 0.3), 0.0)) * uv1.z;
    gl_Position = _ViewProjection * vec4(place, 1.0);

    // The stage lights the side that is turned to it, the lamps outside the other one. Edges take the song's colours, faces a paler light.
    // People are numbered from the front. Each row is longer than the one before it, so the numbers grow with the square of the depth.
    float number = 2.7 * uv1.y * uv1.y;
    near *= 1.0 - _DepthDarknessFactor.z * clamp((number - _DepthDarknessFactor.x) / _DepthDarknessFactor.y, 0.0, 1.0) * step(1.5, _DepthDarknessFactor.y);
    float loud = _Brightness * _CrowdMood.z * (1.0 - 0.85 * _CrowdMood.x);
    vec3 stage = 1.4 * _ShowColor.rgb * _Color.rgb * near * (0.25 + 0.75 * loud + 0.5 * _CrowdMood.y), lamps = _SecondColor.rgb * near * (0.12 + 0.5 * loud);
    vec3 key = mix(stage, vec3(0.95, 0.9, 1.0) * dot(stage, vec3(0.35, 0.45, 0.2)), 0.75) * 1.05 + _PeopleColor.rgb;
    // The game's x runs to the viewer's left.
    bool fromLeft = (position.x < 0.0) == (mirrored > 0.0);
    edgeLeft = 0.8 * near * (fromLeft ? stage : lamps);
    edgeRight = 0.8 * near * (fromLeft ? lamps : stage);
    left = fromLeft ? key : lamps * 0.12;
    right = fromLeft ? lamps * 0.12 : key;

    hair = mix(vec3(0.05, 0.04, 0.08), vec3(0.30, 0.13, 0.07), color.r * color.r);
    cloth = mix(mix(vec3(0.55), _SecondColor.rgb, color.g), _PeopleColor.rgb * 5.0, color.b) * 0.5 + 0.04;
    skin = mix(vec3(0.95, 0.66, 0.52), vec3(0.42, 0.24, 0.16), color.r * color.g);
    // Haze, once for all of him.
    air = throughAir(vec3(0.0), stand, 0.6);
    float clear = throughAir(vec3(1.0), stand, 0.6).r - air.r;
    dark = _PeopleColor.rgb * 1.1 * clear;
    left *= clear;
    right *= clear;
}
#fragment
// How far a point seen from the hand is from the middle of its light; beyond 1 nothing shines.
float shape(vec2 at)
{
    if (kind == 1) return abs(length(at - vec2(0.0, 0.22)) - 0.12) * 13.0;
    if (kind == 2) return abs(length(vec2(at.x, at.y - 0.19 - 0.26 * sqrt(abs(at.x)))) - 0.11) * 14.0;
    at = vec2(at.x, at.y - 0.17) / vec2(0.085, 0.25);
    return length(vec2(at.x, max(0.0, abs(at.y) - 0.62) * 2.6));
}

void main()
{
    vec4 drawn = texture(_MainTex, on) * step(abs(at.x), 0.49) * step(at.y, 1.59);
    vec3 ground = drawn.r < 0.5 ? mix(hair, cloth, drawn.r * 2.0) : mix(cloth, skin, drawn.r * 2.0 - 1.0);
    vec2 faces = min(drawn.gb, 0.5) * 2.0, edge = max(drawn.gb - 0.5, 0.0) * 2.0;
    float low = clamp((at.y - _HeightDarknessFactor.x) / max(_HeightDarknessFactor.y, 0.001), 0.0, 1.0);
    vec3 light = ground * (dark + left * faces.x + right * faces.y) + edgeLeft * edge.x + edgeRight * edge.y;
    result = vec4((air + light * (1.0 - _HeightDarknessFactor.z * (1.0 - low))) * drawn.a, drawn.a);
#ifdef ENABLE_GLOW_STICK
    vec2 from = at - hand.xy;
    float s = sin(hand.z), c = cos(hand.z);
    vec2 along = vec2(from.x * c - from.y * s, from.x * s + from.y * c);
    float d = shape(along), soft = max(0.0, 1.0 - d);
    result.rgb += stick * (1.5 * (1.0 - smoothstep(0.22, 0.40, d)) + 0.35 * soft * soft) + vec3(0.35) * dot(stick, vec3(0.33)) * (1.0 - smoothstep(0.05, 0.24, d));
#endif
}
