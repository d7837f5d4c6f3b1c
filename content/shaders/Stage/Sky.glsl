// A picture all round: it repeats on both halves, mirrored, so that no seam shows.
#property color _Tint FFFFFF
#property texture _Tex Gray
#cull Off
#queue 2490
#zwrite Off
#pass Surface
varying vec2 on;
#vertex
void main()
{
    on = uv0.xy;
    gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0);
}
#fragment
void main()
{
    vec2 at = vec2(1.0 - abs(fract(on.x * 2.0) * 2.0 - 1.0), clamp(on.y * 2.0 - 0.9, 0.01, 0.99));
    result = vec4(textureLod(_Tex, at, 0.0).rgb * _Tint.rgb, 0.0);
}
