// What skin, hair, clothes and props have in common: two tones in linear light, thrown shadows, a rim of light. Who includes this
// says how it throws and receives shadows (see the shaders of the offset shadow map), where light turns into shade (TONES), changes the
// colours of a point (paint) and what comes out (finish), and ends with "Character/Passes".
#property texture _Palette White                        // the mesh writer of the cast describes it
#property vector _DirectionalLightDir1 0.42 0.62 0.8 0  // towards the light
#property color _DirectionalLightColor1 FFFFFF
#property color _CharaShadowColor FFFFFF
#property vector _RimLightDir -0.8 0.35 -0.35 0
#property color _RimLightColor 7C7C7C
#property float _RimLightOverflow 0                     // widens the rim
#property float _BackRimLight 0                         // share of the rim that needs no direction
#property color _AdditiveColor 000000
#property vector _AdditiveColorData 0 0 0 0             // heights between which the added colour fades out
#property float _BaseHeight 0
#property float _HeightGradation 0.5                    // how far the feet are darker than the head
#property float _CharaShaderMaxBrightness 1

#keywords GLOBAL_ENABLE_DROP_SHADOW
#property texture _OffsetShadowMap Black
#property float _ShadowStrength 1

#property float _OutlineThickness 1.5                   // pixels
#property float _OutlineScaleMax 3.5                    // millimetres: far figures must not drown in ink
#property float _GlobalOutlineDepthBias -0.002

#include "Character/Depth"

#ifdef FRAGMENT
struct Point
{
    vec3 place, normal, toViewer;
    vec2 picture;       // uv0.xy
    vec3 detail;        // uv1.yzw
    float paint;
    vec3 lit, shade;
};

vec3 paintRow(float paint, int row) { return texelFetch(_Palette, ivec2(int(paint + 0.5), textureSize(_Palette, 0).y - 1 - row), 0).rgb; }

float thrownShadow(float from, float to)
{
#ifdef GLOBAL_ENABLE_DROP_SHADOW
    return smoothstep(from, to, texture(_OffsetShadowMap, gl_FragCoord.xy * _TargetSize.zw).r) * _ShadowStrength;
#else
    return 0.0;
#endif
}

vec3 over(vec3 ground, vec4 color) { return mix(ground, color.rgb, color.a); }
#endif
