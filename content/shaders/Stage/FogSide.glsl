// A ball of fog: as thick as the way through it.
#property texture _MainTex White
#property vector _Color 1 1 1 1
#property vector _TexParams 1 1 0 0
#property float _Softness 1
#property float _ZTest 8
#property float _Culling 2
#property matrix _MatVtV            // for a way from the camera: how long it is in the ball's measure
#property matrix _MatM              // and how deep it goes through the ball
#cull [_Culling]
#ztest [_ZTest]
#queue 2900
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec3 way;
#vertex
void main()
{
    vec4 place = toWorld() * vec4(position, 1.0);
    way = (_View * place).xyz * vec3(1.0, 1.0, -1.0);
    gl_Position = _ViewProjection * place;
}
#fragment
void main()
{
    float thickness = sqrt(max(dot(way, mat3(_MatM) * way), 0.0) / dot(way, mat3(_MatVtV) * way)) * 0.5;
    vec2 at = way.xy / way.z * _TexParams.xy;
    float drift = texture(_MainTex, at + _TexParams.zw).r * 0.65 + texture(_MainTex, at * 2.3 - _TexParams.zw).r * 0.35;
    float share = pow(clamp(thickness, 0.0, 1.0), 1.0 + _Softness) * smoothstep(0.25, 0.75, drift + 0.15 * thickness);
    result = _Color * share;
}
