// Which points of a cover lie before somebody.
#property texture _DepthTex Black
#property float _DepthScale 300
#property float _DepthThreshold -0.0015
#cull Off

#pass Cover
#include "Character/SilhouetteDepth"
#fragment
void main()
{
    float figure = texture(_DepthTex, gl_FragCoord.xy * _TargetSize.zw).r;
    result = vec4(clamp((figure - depth + _DepthThreshold) * _DepthScale, 0.0, 1.0));
}
