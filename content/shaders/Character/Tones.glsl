// What skin, hair, clothes and props have in common: two tones in linear light, thrown shadows, a rim of light. Who includes this
// says how it throws and receives shadows (see the shaders of the offset shadow map), where light turns into shade (TONES), changes the
// colours of a point (paint) and what comes out (finish), and ends with "Character/Passes".
#property texture _Palette White                        // the mesh writer of the cast describes it
#property vector _DirectionalLightDir1 0.42 0.62 0.8 0  // towards the light
#property color _CharaShadowColor FFFFFF
#property vector _RimLightDir -0.8 0.35 -0.35 0
#property color _RimLightColor 7C7C7C
#property float _RimLightOverflow 0                     // widens the rim
#property float _BackRimLight 0                         // share of the rim that needs no direction
#property color _AdditiveColor 000000
#property vector _AdditiveColorData 0 0 0 0             // from which height on the added colour comes, and how far up or down until all of it is there
#property float _BaseHeight 0
#property float _HeightGradation 0.5                    // how far the feet are darker than the head
#property float _CharaShaderMaxBrightness 1

#keywords GLOBAL_ENABLE_DROP_SHADOW
#property texture _OffsetShadowMap Black
#property float _ShadowStrength 1
#property vector _GlobalShadowOffset -1 1 0 0

#property float _OutlineThickness 1.5                   // pixels
#property float _OutlineScaleMax 3.5                    // millimetres: far figures must not drown in ink
#property float _GlobalOutlineDepthBias -0.002
#property float _OutlinePatternSize 0                   // pixels from one stroke of the ink to the next, 0 lays it on evenly

// Where heads are smaller in the picture than the start, tones begin to melt; at the end nothing fine is left.
#property float _ToonDistanceStart 0
#property float _ToonDistanceEnd -1
#property float _ToonDistanceScale 1                    // a head's size from one metre away

#include "Character/Depth"
#include "Character/KeyLight"
#include "Character/SceneLights"
#include "Character/Modes"

#ifdef FRAGMENT
struct Point
{
    vec3 place, normal, toViewer;
    vec2 picture;       // uv0.xy
    vec3 detail;        // uv1.yzw
    float paint;
    float toon;         // 1 near, 0 far away
    vec3 lit, shade;
#ifdef SEQUINS
    vec3 rest;          // where it is while he stands still
#endif
};

vec3 paintRow(float paint, int row) { return texelFetch(_Palette, ivec2(int(paint + 0.5), textureSize(_Palette, 0).y - 1 - row), 0).rgb; }

float thrownShadow(float from, float to)
{
    if (_DisableDropShadow != 0) return 0.0;
#ifdef GLOBAL_ENABLE_DROP_SHADOW
    // A little further into the shadow: hair wipes out its own place, and a line of light would remain along its edge.
    vec2 away = -_GlobalShadowOffset.xy / (abs(_GlobalShadowOffset.x) + abs(_GlobalShadowOffset.y) + 0.001);
    vec2 at = (gl_FragCoord.xy + away) * _TargetSize.zw, aside = _TargetSize.zw * vec2(0.6, 0.3);
    float shadow = texture(_OffsetShadowMap, at - aside).r + texture(_OffsetShadowMap, at + aside).r;
    return smoothstep(from, to, shadow * 0.5) * _ShadowStrength;
#else
    return 0.0;
#endif
}

// 0 to 1 within "soft" on both sides of a limit, but never within less than a pixel, which would make stairs.
float above(float limit, float soft, float value)
{
    soft = max(soft, fwidth(value) * 0.6);
    return smoothstep(limit - soft, limit + soft, value);
}

vec3 over(vec3 ground, vec4 color) { return mix(ground, color.rgb, color.a); }
#endif
