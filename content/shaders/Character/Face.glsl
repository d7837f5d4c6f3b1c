#include "Character/Tones"
#property texture _BlushMap Clear
#property float _BlushIntensity 0
#property vector _NormalSphereCenter 0 0 0 0
#property float _NormalSphereShare 0            // how far faces are lit like a ball about that point
#property float _Cutoff 0.5                     // above 1 nothing of it is drawn
#property int _CastOffsetShadow 50
#property int _ReceiveOffsetShadow 6
const float TONES = 0.02, RIM = 0.45;

#ifdef FRAGMENT
// Only hair throws shadows on faces: others look like stains there.
float shadow() { return thrownShadow(0.62, 0.88); }
void paint(inout Point p) { }
// A little colour is always in the cheeks.
vec3 finish(Point p, vec3 color, float lit, float towards)
{
    vec4 blush = texture(_BlushMap, p.picture);
    return over(color, vec4(blush.rgb, blush.a * mix(0.15, 1.0, _BlushIntensity)));
}
#endif

#define FACE
#stencil 0 Always Replace
#include "Character/Passes"
