// Things of the stage on which pictures are thrown. What is multiplied is a shadow: red says how dark it is.
#property color _Paint 8090C0
#property vector _EmissionColor 0 0 0 0
#property vector _LightMapColor 1 1 1 1
#property float _LightMapBrightness 1
#property float _InfoMapLightMapColorMaskRate 1     // how much of that colour they take
#property vector _GlobalLightColor 1 1 1 1
#property texture _LightMap White                   // light from above on 20 × 20 m; the second map only adds some
#property texture _SubLightMap Black
#property texture _ScreenTex Clear
#property vector _ScreenColor 0 0 0 1
#property vector _ScreenCellUV 0 0 1 1
#property matrix _ScreenProjectionCameraVPT
#property texture _Screen2Tex Clear
#property vector _Screen2Color 0 0 0 1
#property vector _Screen2CellUV 0 0 1 1
#property matrix _Screen2ProjectionCameraVPT
#keywords _SCREEN_PROJECTION_PERSPECTIVE _SCREEN2_PROJECTION_PERSPECTIVE    // without, a picture lies along the thing's own coordinates
#keywords _SCREEN_BLEND_ADD _SCREEN_BLEND_MUL _SCREEN_BLEND_ALPHA _SCREEN_BLEND_PMA
#keywords _SCREEN2_BLEND_ADD _SCREEN2_BLEND_MUL _SCREEN2_BLEND_ALPHA _SCREEN2_BLEND_PMA
#include "Stage/Air"
#cull Off

#pass Surface
varying vec3 place, facing;
varying vec2 on;
#vertex
void main()
{
    on = uv0.xy;
    place = (toWorld() * vec4(position, 1.0)).xyz;
    facing = mat3(toWorld()) * normal;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
vec4 thrown(sampler2D sheet, vec4 p, vec4 cell)
{
    vec2 at = p.xy / p.w;
    vec4 seen = texture(sheet, cell.xy + clamp(at, 0.0, 1.0) * cell.zw);
    return p.w > 0.0 && at == clamp(at, 0.0, 1.0) ? seen : vec4(0.0);
}

void main()
{
    vec2 above = place.xz / 20.0 + 0.5;
    vec3 map = texture(_LightMap, above).rgb * mix(vec3(1.0), _LightMapColor.rgb, _InfoMapLightMapColorMaskRate) * _LightMapBrightness + texture(_SubLightMap, above).rgb;
    float lit = 0.35 + 0.65 * max(dot(normalize(facing), vec3(0.3, 0.8, 0.5)), 0.0);
    vec3 light = _Paint.rgb * _GlobalLightColor.rgb * map * lit + _EmissionColor.rgb;
    vec4 first = vec4(on, 0.0, 1.0), second = first;
#ifdef _SCREEN_PROJECTION_PERSPECTIVE
    first = vec4(place, 1.0);
#endif
#ifdef _SCREEN2_PROJECTION_PERSPECTIVE
    second = vec4(place, 1.0);
#endif
    vec4 picture1 = thrown(_ScreenTex, _ScreenProjectionCameraVPT * first, _ScreenCellUV), one = picture1 * _ScreenColor;
    vec4 picture2 = thrown(_Screen2Tex, _Screen2ProjectionCameraVPT * second, _Screen2CellUV), two = picture2 * _Screen2Color;
    // Of a shadow's colour only counts how opaque it is: black is as dark as any.
#if defined(_SCREEN_BLEND_MUL)
    light *= 1.0 - picture1.r * _ScreenColor.a;
#elif defined(_SCREEN_BLEND_ALPHA)
    light = mix(light, one.rgb, one.a);
#elif defined(_SCREEN_BLEND_PMA)
    light = light * (1.0 - one.a) + one.rgb;
#else
    light += one.rgb * one.a;
#endif
#if defined(_SCREEN2_BLEND_MUL)
    light *= 1.0 - picture2.r * _Screen2Color.a;
#elif defined(_SCREEN2_BLEND_ALPHA)
    light = mix(light, two.rgb, two.a);
#elif defined(_SCREEN2_BLEND_PMA)
    light = light * (1.0 - two.a) + two.rgb;
#else
    light += two.rgb * two.a;
#endif
    result = vec4(throughAir(light, place, 0.5), 0.0);
}
