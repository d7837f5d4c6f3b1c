// Looks at a figure from above and notes where it meets the floor (red), and where the key light throws it (green).
#property vector _ThrownDirection 0.55 1 0.35 0     // towards the light
#property float _FloorHeight 0
#cull Off
#ztest Always
#zwrite Off
#blend One One
#blendop Max
#pass Contact
varying float near;
#vertex
void main()
{
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz;
    float height = place.y - _FloorHeight;
    near = 1.0 - height / 0.30;
    // Everything higher lies beyond the far plane and costs nothing.
    gl_Position = vec4(place.xz / 2.4, max(height, 0.0) / 0.30 * 2.0 - 1.0, 1.0);
}
#fragment
void main() { float n = clamp(near, 0.0, 1.0); result = vec4(n * n, 0.0, 0.0, 1.0); }

#pass Thrown
#vertex
void main()
{
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz;
    gl_Position = vec4((place.xz - _ThrownDirection.xz / _ThrownDirection.y * (place.y - _FloorHeight)) / 2.4, 0.0, 1.0);
}
#fragment
void main() { result = vec4(0.0, 1.0, 0.0, 1.0); }

#fullscreen Blur
#property texture _MainTex Black
#property vector _BlurStep 0 0 0 0
#include "Stage/Blur"
void main() { result = blurred(_MainTex, uv, _BlurStep.xy); }
