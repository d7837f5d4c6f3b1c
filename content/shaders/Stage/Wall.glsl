// A screen that stands on the stage, framed by a line of light. What is to be read has a place of its own.
#property float _ScreenStrength 1       // how much light the whole stage has
#property float _Aspect 1.5             // width ÷ height
#property matrix _WindowTransform       // moves what is to be read, the third layer, to where it is seen
#property texture _GlobalLightMap1 White    // light of the stage that falls on it,
#property texture _GlobalLightMap2 White
#property vector _LightMapColor 1 1 1 1
#property float _InfoMapLightMapColorMaskRate 1     // how much of that colour it takes
#property float _LightMapBrightness 1
#property float _MinLightMapBlendRate 0     // and how much of it is seen: where the screen shines, and where it is dark
#property float _LightMapBlendRate 0
#keywords _LIGHT_MAP
#include "Stage/Layers"
#include "Stage/Air"
#cull Off
#queue 2200

#include "Stage/Standing"
const float FRAME = 0.022;

void main()
{
    vec2 at = (_ScreenTransform * vec4(on, 0.0, 1.0)).xy;
    vec3 light = onScreen(layers(at, at, (_WindowTransform * vec4(at, 0.0, 1.0)).xy), on).rgb * _ScreenStrength;
#ifdef _LIGHT_MAP
    float shining = clamp(max(light.r, max(light.g, light.b)), 0.0, 1.0);
    light += texture(_GlobalLightMap1, on).rgb * texture(_GlobalLightMap2, on).rgb * mix(vec3(1.0), _LightMapColor.rgb, _InfoMapLightMapColorMaskRate) * _LightMapBrightness * mix(_LightMapBlendRate, _MinLightMapBlendRate, shining);
#endif
    vec2 toEdge = (0.5 - abs(on - 0.5)) * vec2(_Aspect, 1.0);
    vec3 frame = mix(texture(_Tex1Lut, vec2(1.0, 0.5)).rgb, vec3(1.0), 0.3) * (0.35 + 0.5 * _ScreenStrength);
    light = mix(light, frame, 1.0 - smoothstep(-0.5, 0.5, (min(toEdge.x, toEdge.y) - FRAME) / fwidth(on.y)));
    result = vec4(throughAir(light, place, 0.25), 0.0);
}
