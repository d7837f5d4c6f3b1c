// Tubes of light along the edges of the arch. They end softly, where the edges themselves would end in steps.
#property float _Beat 0
#property color _ScreenAccent FFFFFF
#property float _ScreenStrength 0.25
#property float _ScreenSurface 0.75
#include "Stage/Air"
#cull Off
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
// Drawn with the arch that they edge, so that a lens blurs both.
#queue 2494
#include "Stage/Standing"
void main()
{
    float side = abs(on.y), cover = 1.0 - smoothstep(0.55, 1.0, side);
    vec3 light = vec3(0.9) * _ScreenSurface + _ScreenAccent.rgb * ((0.55 + 0.5 * _Beat) * _ScreenStrength);
    result = vec4(throughAir(light, place, 0.5) * cover, cover);
}
