// A thing on which somebody stands, kneels or lies: his shadow falls on it as on the floor.
#include "Character/Tones"
#include "Stage/ShadowBelow"
#property int _CastOffsetShadow 0
#property int _ReceiveOffsetShadow 0
const float TONES = 0.08, RIM = 0.0;

#ifdef FRAGMENT
float shadow() { return 0.0; }
void paint(inout Point p) { }
vec3 finish(Point p, vec3 color, float lit, float towards) { return color * lightBelow(shadowBelow(p.place)); }
#endif

#stencil 0 Always Replace
#include "Character/Passes"
