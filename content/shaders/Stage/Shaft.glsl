// Shafts of light as a fan round their source.
#property texture _MainTex Black
#property color _Color FFFFFF
#property float _Power 2
#property float _KernelRadius 0
#property float _FadeDistance 1
#property float _AngleSoftness 0
#property float _DepthCenter 10
#property float _DepthRange 4
#property float _ZTest 8
#property texture _CameraDepthTexture White
#keywords FADE_DEPTH
#include "Stage/Polar"
#cull Off
#queue 2935
#zwrite Off
#ztest [_ZTest]
#blend One One Zero One
#pass Surface
varying vec2 on;
varying float radius;
#vertex
void main()
{
    on = position.xy;
    radius = radiusOf(position.y);
    // They reach as far towards the viewer as things can stand in their way.
    vec4 depth = _Projection * vec4(0.0, 0.0, -max(_DepthCenter - _DepthRange, 0.1), 1.0);
    gl_Position = vec4(screenAt(on.x, radius) * 2.0 - 1.0, clamp(depth.z / depth.w, -1.0, 1.0), 1.0);
}
#fragment
void main()
{
    float light = pow(texture(_MainTex, on).r, _Power) * exp(-radius / max(_FadeDistance, 0.01)) * smoothstep(0.0, max(_KernelRadius, 0.001), radius);
    float toEdge = min(on.x, 1.0 - on.x) * 2.0;
    if (_AngleSoftness > 0.0) light *= smoothstep(0.0, _AngleSoftness, toEdge);
#ifdef FADE_DEPTH
    // There is less of it before what stands nearer.
    float depth = texture(_CameraDepthTexture, gl_FragCoord.xy * _TargetSize.zw).r * 2.0 - 1.0;
    float way = _Projection[3][2] / (depth + _Projection[2][2]);
    light *= clamp((way - _DepthCenter) / max(_DepthRange, 0.01) + 1.0, 0.0, 1.0);
#endif
    result = vec4(_Color.rgb * light, 0.0);
}
