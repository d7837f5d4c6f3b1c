#include "Character/Tones"
// Bare arms and legs throw none: on each other they look like stains.
#property int _CastOffsetShadow 0
#property int _ReceiveOffsetShadow 30
#define OUTLINE_BEHIND 0.0025   // fingers keep theirs on each other
const float TONES = 0.02, RIM = 0.45;

#ifdef FRAGMENT
float shadow() { return thrownShadow(0.12, 0.38); }
void paint(inout Point p) { }
vec3 finish(Point p, vec3 color, float lit, float towards) { return color; }
#endif

#stencil 0 Always Replace
#include "Character/Passes"
