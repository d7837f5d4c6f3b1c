// Fog as it is seen from above, with holes where performers stand.
#property texture _MainTex White
#property vector _Color 1 1 1 1
#property vector _TexParams 1 1 0 0
#property vector _HoleValues 0 0 0 0
#property vector[4] _HolePositions
#property vector[4] _HoleInvScales
#cull Off
#queue 2899
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec2 on;
varying float soft;
varying vec3 place;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    on = uv0.xy;
    soft = uv1.x;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec2 at = on * _TexParams.xy * 1.6;
    float drift = texture(_MainTex, at + _TexParams.zw).r * 0.6 + texture(_MainTex, at * 2.7 - _TexParams.zw).r * 0.4;
    float share = soft * smoothstep(0.3, 0.7, drift);
    for (int i = 0; i < 4; i++)
    {
        vec2 from = (place.xz - _HolePositions[i].xz) * _HoleInvScales[i].xz;
        share *= 1.0 - _HoleValues[i] * (1.0 - smoothstep(0.2, 1.0, length(from)));
    }
    result = _Color * share;
}
