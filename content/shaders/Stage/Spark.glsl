// Small lights that always face the viewer: a soft glow or a glow stick.
#property float _SparkStrength 1
#property float _Beat 0
#include "Stage/Lights"
#cull Off
#queue 2920
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
varying vec3 light;
flat varying int shape;
#vertex
void main()
{
    shape = int(uv1.y + 0.5);
    // Glow sticks swing from side to side, all in time, with small differences.
    float lean = uv1.x + (shape == 1 ? 0.45 * sin(_Time * 6.2831853 + position.x * 0.7) : 0.0), s = sin(lean), c = cos(lean);
    vec3 right = normalize(cross(vec3(0.0, 1.0, 0.0), position - _CameraPosition));
    vec2 offset = uv0.xy * uv0.zw;
    offset = vec2(offset.x * c - offset.y * s, offset.x * s + offset.y * c);
    on = uv0.xy;
    light = lightOf(color.rgb) * uv1.z;
    gl_Position = _ViewProjection * vec4(position + right * offset.x + vec3(0.0, offset.y, 0.0), 1.0);
}
#fragment
void main()
{
    float r = length(on), halo = pow(max(0.0, 1.0 - r), 3.0), strength = halo;
    if (shape == 1)
    {
        float d = length(vec2(on.x, max(0.0, abs(on.y) - 0.62) * 2.6));
        strength = 1.6 * smoothstep(0.40, 0.22, d) + 0.35 * pow(max(0.0, 1.0 - d), 2.0);
    }
    result = vec4(light * strength * _SparkStrength, 0.0);
}
