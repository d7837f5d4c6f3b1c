// Somebody who may be seen behind a cover: how far away he is.
#property texture _MainTex White    // where it is clear, nobody is
#property int _Culling 0            // 1 leaves out the backs of surfaces, 2 their fronts
#cull Off

#pass Figure
#include "Character/SilhouetteDepth"
#fragment
void main()
{
    if (_Culling == (gl_FrontFacing ? 2 : 1) || texture(_MainTex, picture).a < 0.5) discard;
    result = vec4(depth);
}
