// A picture far behind the stage.
#property color _Color FFFFFF
#property texture _MainTex Clear
#property vector _MainTex_ST 1 1 0 0
#cull Off
#queue 2405
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec2 on;
#vertex
void main()
{
    on = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0);
}
#fragment
void main()
{
    vec4 picture = texture(_MainTex, on);
    result = vec4(_Color.rgb * picture.rgb * picture.a, picture.a * _Color.a);
}
