uniform vec4 _MainTex_Size;

vec4 softUp(float sharpShare)
{
    vec2 a = _MainTex_Size.zw * 0.5, b = a * vec2(1.0, -1.0);
    vec4 wide = (texture(_MainTex, uv - a) + texture(_MainTex, uv - b) + texture(_MainTex, uv + b) + texture(_MainTex, uv + a)) * 0.25;
    return mix(wide, texture(_BlurTex, uv), sharpShare);
}
