// A panel of square lamps, each in a colour of its own, over which a film or a picture runs.
#property texture _AnimationTex1 Black
#property vector _AnimationTex1Color 1 1 1 1
#property matrix _AnimationTex1Transform
#property vector _AnimationTex1CellUV 0 0 1 1
#property vector _EmissionColor 1 1 1 1
#property vector[256] _EmissionGridColors
#property vector _EmissionGridSize 1 1 0 0
#cull Off
#queue 2411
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
    vec2 place = on * _EmissionGridSize.xy, cell = min(floor(place), _EmissionGridSize.xy - 1.0), inside = abs(fract(place) * 2.0 - 1.0);
    vec2 at = (_AnimationTex1Transform * vec4((cell + 0.5) / _EmissionGridSize.xy, 0.0, 1.0)).xy;
    vec3 picture = texture(_AnimationTex1, _AnimationTex1CellUV.xy + fract(at) * _AnimationTex1CellUV.zw).rgb * _AnimationTex1Color.rgb;
    vec3 light = _EmissionGridColors[int(cell.y * _EmissionGridSize.x + cell.x)].rgb * _EmissionColor.rgb + picture;
    result = vec4(light * (1.0 - smoothstep(0.8, 0.92, max(inside.x, inside.y))), 0.0);
}
