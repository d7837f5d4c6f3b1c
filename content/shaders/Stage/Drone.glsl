// Points of light that always face the viewer. Their shape says which colour each has.
#property color _Color FFFFFF
#property float _Size 0.35
#cull Off
#queue 2925
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec2 on;
varying vec3 light;
varying float there;
#vertex
void main()
{
    on = uv0.xy * 2.0 - 1.0;
    there = clamp(uv1.a, 0.0, 1.0);
    light = _Color.rgb * clamp(abs(uv1.rgb), 0.0, 1.0) * there;
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    gl_Position = _Projection * (place + vec4(on * _Size * 0.5, 0.0, 0.0));
}
#fragment
void main()
{
    float r = length(on), core = 1.0 - smoothstep(0.3, 0.42, r), halo = pow(max(0.0, 1.0 - r), 2.5);
    // The night between them is darker than what lies behind.
    result = vec4(light * (1.05 * core + 0.25 * halo), (1.0 - smoothstep(0.6, 1.0, r)) * 0.8 * there);
}
