// What every shader can use. VERTEX or FRAGMENT is defined.
uniform mat4 _ViewProjection, _View, _Projection;
uniform vec3 _CameraPosition;
uniform vec4 _TargetSize;   // of the picture that is drawn into: width, height, 1 / width, 1 / height
uniform float _Time;        // seconds; begins anew every hour

vec3 toLinear(vec3 c) { return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }
vec3 toScreen(vec3 c) { return mix(c * 12.92, 1.055 * pow(max(c, 0.0), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c)); }

// The place in a table that is read again and again. Rounding may take the remainder up to the table's whole length.
int wrapped(float number, float length) { return int(min(mod(number, length), length - 1.0)); }

#ifdef VERTEX
#define varying out
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;         // as on screen
layout(location = 3) in vec4 uv0;
layout(location = 4) in vec4 uv1;
layout(location = 5) in vec4 uv2;

// The rows of the vertex's own way to the world: bones may have taken it elsewhere than its neighbours.
layout(location = 6) in vec4 way0;
layout(location = 7) in vec4 way1;
layout(location = 8) in vec4 way2;

mat4 toWorld() { return transpose(mat4(way0, way1, way2, vec4(0.0, 0.0, 0.0, 1.0))); }
#endif

#ifdef FRAGMENT
#define varying in
layout(location = 0) out vec4 result;
#endif
