// Cones of light: strips that are turned to the viewer. See the builder's list of show lights for the vertices.
#property float _BeamStrength 0.5
#include "Stage/Lights"
#cull Off
#queue 2910
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec3 place, light;
varying vec2 on;
varying float width;
#vertex
void main()
{
    // All lamps swing sideways once in eight seconds, each a little after its neighbour.
    vec3 way = normalize(normal + vec3(-0.22 * sin(6.2831853 * (_Time / 8.0 + uv1.x)), 0.0, 0.0)) * uv1.z;
    vec3 middle = position + way * uv0.y, side = normalize(cross(way, _CameraPosition - middle));
    width = mix(uv0.z, uv0.w, uv0.y);
    place = middle + side * uv0.x * width;
    // Multiplied by the width and divided again per pixel: otherwise the two triangles would bend the cone.
    on = vec2(uv0.x * width, uv0.y);
    light = lightOf(color.rgb) * uv1.y;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    float across = on.x / width, soft = 1.0 - across * across;
    float fade = pow(max(1.0 - on.y, 0.0), 1.6) * smoothstep(0.0, 0.02, on.y);
    // Slow clouds of haze drift through the cone.
    vec3 p = place * 0.7 + vec3(0.25, -0.1, 0.0) * _Time;
    float haze = 0.8 + 0.2 * sin(p.x * 1.3 + sin(p.y * 1.7 + p.z)) * sin(p.y * 0.9 + 2.0 * sin(p.x * 0.6));
    result = vec4(light * soft * soft * fade * haze * _BeamStrength, 0.0);
}
