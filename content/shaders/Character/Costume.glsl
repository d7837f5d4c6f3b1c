#include "Character/Tones"
#property texture _Emblem Clear
#property int _CastOffsetShadow 50
#property int _ReceiveOffsetShadow 30
#property float _Polish 0               // of something smooth, such as a cup
#property float _SpecularIgnoreAngle 0  // 1: it shines from wherever it is seen, as a mirror that catches the light
#include "Character/Sequins"
#define OUTLINE_BEHIND 0.004
const float TONES = 0.08, RIM = 1.0;

#ifdef FRAGMENT
float shadow() { return thrownShadow(0.12, 0.38); }
void paint(inout Point p)
{
    vec4 emblem = texture(_Emblem, p.picture);
    p.lit = over(p.lit, emblem);
    p.shade = over(p.shade, emblem * vec4(0.52, 0.45, 0.64, 1.0));
}
vec3 finish(Point p, vec3 color, float lit, float towards)
{
    if (_Polish > 0.0)
    {
        float mirrored = dot(p.normal, normalize(p.toViewer + normalize(_DirectionalLightDir1.xyz)));
        float shine = above(0.95, 0.015, mix(mirrored, 1.0, _SpecularIgnoreAngle)) * max(lit, _SpecularIgnoreAngle);
        color = mix(color, vec3(1.0), _Polish * shine);
    }
    return sequins(p, color);
}
#endif

#stencil 0 Always Replace
#include "Character/Passes"
