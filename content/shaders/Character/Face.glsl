#include "Character/Tones"
#property texture _BlushMap Clear
#property float _BlushStrength 0.15
#property int _CastOffsetShadow 50
#property int _ReceiveOffsetShadow 6
const float TONES = 0.02, RIM = 1.0;

#ifdef FRAGMENT
// Only hair throws shadows on faces: others look like stains there.
float shadow() { return thrownShadow(0.62, 0.88); }
void paint(inout Point p) { }
vec3 finish(Point p, vec3 color, float lit, float towards) { return over(color, texture(_BlushMap, p.picture) * vec4(1.0, 1.0, 1.0, _BlushStrength)); }
#endif

#stencil 0 Always Replace
#include "Character/Passes"
