// What a spot light sees of the performers, and how it becomes a soft shadow.
#cull Off
#pass Taken
#vertex
void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
void main() { result = vec4(1.0); }

#fullscreen Blur
#property texture _MainTex Black
#property vector _BlurStep 0 0 0 0
#property vector _BlurAmount 0.004 0 0 0        // at the lower edge, and how much more at the upper one
#include "Stage/Blur"
void main() { result = blurred(_MainTex, uv, _BlurStep.xy * (_BlurAmount.x + _BlurAmount.y * uv.y)); }
