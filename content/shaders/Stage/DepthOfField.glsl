// Blurs by distance from the plane in focus. Alpha of the small pictures is how much of them is blurred.
#property texture _MainTex Black
#property texture _CameraDepthTexture White
#property texture _BlurTex Black
#property float _Distance 10
#property float _LensCoeff 0
#property float _RcpAspect 0.5625
#property float _FocusRange 0
#property float _FocusEdgeKnee 0
#property float _BgMultiplier 1
#property float _FgMultiplier 1
#property float _MaxBlurSize 0.05
#property float _AntiBleedingRate 0
#property vector _AntiBleedingBgColor 0 0 0 1
#keywords _DOF_BG _DOF_FG _DOF_BG_FG

#ifdef FRAGMENT
// 0 sharp to 1 fully blurred. x: behind the plane, y: before it.
vec2 blurAt(vec2 at)
{
    float depth = texture(_CameraDepthTexture, at).r * 2.0 - 1.0;
    float way = _Projection[3][2] / (depth + _Projection[2][2]), off = way - _Distance;
    float size = _LensCoeff * abs(off) / max(way, 0.01);
    size *= smoothstep(_FocusRange, _FocusRange + _FocusEdgeKnee + 0.001, abs(off));
    vec2 blur = clamp(vec2(off > 0.0 ? size * _BgMultiplier : 0.0, off < 0.0 ? size * _FgMultiplier : 0.0) / _MaxBlurSize, 0.0, 1.0);
#ifdef _DOF_BG
    blur.y = 0.0;
#endif
#ifdef _DOF_FG
    blur.x = 0.0;
#endif
    return blur;
}
#endif

#fullscreen Composition
#blend SourceAlpha OneMinusSourceAlpha Zero One
void main()
{
    vec4 soft = texture(_MainTex, uv);
    vec2 here = blurAt(uv);
    // Blurred things before the plane reach over their own edges.
    float share = max(here.x, smoothstep(0.0, 0.5, here.y));
#ifndef _DOF_BG
    share = max(share, smoothstep(0.1, 0.6, soft.a) * step(here.x, 0.01));
#endif
    result = vec4(soft.rgb, smoothstep(0.0, 0.6, share));
}

#fullscreen Debug
void main() { result = vec4(blurAt(uv), 0.0, 1.0); }

#fullscreen PyramidPrefilter
void main()
{
    vec2 blur = blurAt(uv);
    vec3 color = min(texture(_MainTex, uv).rgb, 8.0);
    float sharp = 1.0 - max(blur.x, blur.y);
    result = vec4(mix(color, _AntiBleedingBgColor.rgb, sharp * _AntiBleedingRate), blur.y);
}

#fullscreen PyramidDown
uniform vec4 _MainTex_Size;
void main()
{
    vec2 a = _MainTex_Size.zw, b = a * vec2(1.0, -1.0);
    result = (texture(_MainTex, uv - a) + texture(_MainTex, uv - b) + texture(_MainTex, uv + b) + texture(_MainTex, uv + a)) * 0.25;
}

#fullscreen PyramidUp
#include "Stage/SoftUp"
void main() { result = softUp(0.2); }

#fullscreen PyramidUpFinal
#include "Stage/SoftUp"
void main() { result = softUp(0.1); }
