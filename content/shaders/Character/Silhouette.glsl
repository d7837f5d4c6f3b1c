// Where characters stand behind things that cover them: first how far away the characters are, then which points of the cover lie before them.
#property texture _DepthTex Black
#property float _DepthThreshold 0.02            // metres
#cull Off
varying float away;

#pass Figure
#vertex
void main()
{
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    away = -place.z;
    gl_Position = _Projection * place;
}
#fragment
void main() { result = vec4(away); }

#pass Cover
#vertex
void main()
{
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    away = -place.z;
    gl_Position = _Projection * place;
}
#fragment
void main() { result = vec4(step(away + _DepthThreshold, texture(_DepthTex, gl_FragCoord.xy * _TargetSize.zw).r)); }

#fullscreen Blur
#property texture _MainTex Black
#property vector _BlurStep 0 0 0 0
#include "Stage/Blur"
void main() { result = blurred(_MainTex, uv, _BlurStep.xy); }
