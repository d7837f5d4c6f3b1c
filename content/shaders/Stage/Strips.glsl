// Strips of lamps that only add light. Each layer lies along one of their coordinates, or is thrown on.
#property float _Strips 1               // that lie side by side in v
#property float _Tex1UvIndex 0
#property float _Tex2UvIndex 0
#property float _Tex3UvIndex 0
#property matrix _Tex1ProjectionCameraVPT
#property matrix _Tex2ProjectionCameraVPT
#property matrix _Tex3ProjectionCameraVPT
#keywords _TEXTURE1_MAPPING_PROJECTION _TEXTURE2_MAPPING_PROJECTION _TEXTURE3_MAPPING_PROJECTION
#include "Stage/Layers"
#cull Off
#zwrite Off
#blend One One Zero One
// Drawn with the solid things that they lie on.
#queue 2495

#pass Surface
varying vec3 place;
varying vec2 first, second, third, fourth;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    first = uv0.xy;
    second = uv1.xy;
    third = uv2.xy;
    // Meshes have three sets; the fourth lies behind the first.
    fourth = uv0.zw;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
vec2 along(float number) { return number < 0.5 ? first : number < 1.5 ? second : number < 2.5 ? third : fourth; }

vec2 moved(vec2 at) { return (_ScreenTransform * vec4(at, 0.0, 1.0)).xy; }

vec2 thrown(mat4 projector) { vec4 at = projector * vec4(place, 1.0); return at.xy / at.w * 0.5 + 0.5; }

void main()
{
    vec2 a = along(_Tex1UvIndex), b = along(_Tex2UvIndex), c = along(_Tex3UvIndex);
#ifdef _TEXTURE1_MAPPING_PROJECTION
    a = thrown(_Tex1ProjectionCameraVPT);
#endif
#ifdef _TEXTURE2_MAPPING_PROJECTION
    b = thrown(_Tex2ProjectionCameraVPT);
#endif
#ifdef _TEXTURE3_MAPPING_PROJECTION
    c = thrown(_Tex3ProjectionCameraVPT);
#endif
    vec3 light = onScreen(layers(moved(a), moved(b), moved(c)), first).rgb;
    // A tube, and its glow in the haze.
    float side = abs(fract(first.y * _Strips) * 2.0 - 1.0), tube = 1.0 - smoothstep(0.20, 0.32, side);
    result = vec4(light * (tube + 0.30 * (1.0 - side) * (1.0 - side)) + tube * 0.25 * dot(light, vec3(0.33)), 0.0);
}
