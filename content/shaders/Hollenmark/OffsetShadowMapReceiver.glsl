// Everything in its true place wipes out what doesn't lie clearly before it. What remains is shadow.
#property int _ReceiveOffsetShadow 30
#property float _OffsetShadowDepthBias 0.002
#include "Character/Depth"
#cull Off
#pass Receiver
#vertex
void main() { gl_Position = toClip((toWorld() * vec4(position, 1.0)).xyz, float(_ReceiveOffsetShadow) * 0.001 + _OffsetShadowDepthBias); }
#fragment
void main() { result = vec4(0.0, 0.0, 0.0, 1.0); }
