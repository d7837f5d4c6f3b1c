// A wall of round lights; each cell has a colour.
#property color _Color FFFFFF
#property texture _MainTex White
#property texture _EmissionMap White
#property vector[256] _Colors
#property vector _GridSize 1 1 0 0
#property vector _StarPosition 0 -1000 0 0     // lamps light up near it
#cull Off
#queue 2410
#pass Surface
varying vec2 on;
varying vec3 world;
#vertex
void main()
{
    on = uv0.xy;
    world = (toWorld() * vec4(position, 1.0)).xyz;
    gl_Position = _ViewProjection * vec4(world, 1.0);
}
#fragment
void main()
{
    vec2 place = on * _GridSize.xy, cell = min(floor(place), _GridSize.xy - 1.0), inside = fract(place) * 2.0 - 1.0;
    vec3 light = toLinear(_Colors[int(cell.y * _GridSize.x + cell.x)].rgb) * _Color.rgb * texture(_EmissionMap, on).rgb;
    light += vec3(1.0, 0.8, 0.25) * exp(-0.4 * dot(world - _StarPosition.xyz, world - _StarPosition.xyz)) * 3.0;
    float lamp = 1.0 - smoothstep(0.7, 0.82, length(inside)), halo = max(0.0, 1.0 - length(inside));
    result = vec4(texture(_MainTex, on).rgb * 0.02 + light * (lamp + 0.5 * halo * halo), 0.0);
}
