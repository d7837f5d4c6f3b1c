// How far light gets from its source, in a texture of directions and distances.
#property texture _MainTex Black
#property texture _SourceDepth White
#property float _KernelRadius 0
#property float _DepthCenter 10
#property float _DepthRange 4
#property float _ShadingFactor 1
#property float _Weight 1
#include "Stage/Polar"

// Whether the light is seen past what stands there.
#fullscreen Cover
void main()
{
    vec2 at = screenAt(uv.x, radiusOf(uv.y));
    float way = _Projection[3][2] / (texture(_SourceDepth, clamp(at, 0.0, 1.0)).r * 2.0 - 1.0 + _Projection[2][2]);
    result = vec4(clamp((way - _DepthCenter) / max(_DepthRange, 0.01) + 1.0, 0.0, 1.0));
}

// Light that has come so far is what all of its way let through.
#fullscreen Gather
void main()
{
    float light = 0.0;
    for (int i = 0; i < 16; i++) light += texture(_MainTex, vec2(uv.x, uv.y * (float(i) + 0.5) / 16.0)).r;
    result = vec4(pow(light / 16.0, max(_ShadingFactor, 0.01)));
}

#fullscreen Keep
#blend SourceAlpha OneMinusSourceAlpha
void main() { result = vec4(texture(_MainTex, uv).rrr, _Weight); }
