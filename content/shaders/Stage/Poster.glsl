// A picture on which a performer's shadow may fall.
#property texture _MainTex Clear
#property matrix _Tex1Transform
#property vector _Tex1Color 1 1 1 1
#property texture _MainTex2 Black       // red where it is dark
#property vector _Tex2Color 0 0 0 0
#keywords TEXTURE2_UV                   // a shadow falls on it
#include "Stage/Air"
#cull Off

#include "Stage/Standing"
void main()
{
    vec3 light = (texture(_MainTex, (_Tex1Transform * vec4(on, 0.0, 1.0)).xy) * _Tex1Color).rgb;
#ifdef TEXTURE2_UV
    light *= 1.0 - _Tex2Color.a * 0.75 * texture(_MainTex2, on).r;
#endif
    result = vec4(throughAir(light, place, 0.5), 0.0);
}
