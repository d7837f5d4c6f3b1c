// Softens silhouettes on their cover: a neighbour counts as far as somebody is away from the cover.
#property texture _BlurSource Black
#property texture _DepthTex Black
#property float _DepthScale 600
#property float _BlurSpread 10      // pixels across
#cull Off

#pass Cover
#include "Character/SilhouetteDepth"
#fragment
void main()
{
    vec2 at = gl_FragCoord.xy * _TargetSize.zw;
    float figure = texture(_DepthTex, at).r, own = texture(_BlurSource, at).r, sum = own;
    // Twelve points that fill a disc evenly.
    for (int i = 0; i < 12; i++)
    {
        float turn = float(i) * 2.399963, radius = sqrt((float(i) + 0.5) / 12.0) * _BlurSpread * 0.5;
        vec2 neighbour = at + vec2(cos(turn), sin(turn)) * radius * _TargetSize.zw;
        float gap = max(figure, texture(_DepthTex, neighbour).r) - depth;
        sum += mix(own, texture(_BlurSource, neighbour).r, clamp(gap * _DepthScale, 0.0, 1.0));
    }
    result = vec4(sum / 13.0);
}
