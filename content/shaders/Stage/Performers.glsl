// Lays performers who were drawn into a larger picture of their own into that of the stage, in their depth.
#property texture _MainTex Clear
#property texture _SourceDepth White

// Along his edges some of the points lie behind him.
#fullscreen Color
#ztest LessEqual
#blend One OneMinusSourceAlpha
uniform vec4 _MainTex_Size;
void main()
{
    result = texture(_MainTex, uv);
    if (result.a < 0.004) discard;
    vec2 a = 0.5 * _MainTex_Size.zw, b = a * vec2(1.0, -1.0);
    vec4 depths = vec4(texture(_SourceDepth, uv - a).r, texture(_SourceDepth, uv + a).r, texture(_SourceDepth, uv - b).r, texture(_SourceDepth, uv + b).r);
    gl_FragDepth = min(min(depths.x, depths.y), min(depths.z, depths.w));
}

// The edges themselves don't hide light that is drawn later, or they would be dark.
#fullscreen Depth
#ztest LessEqual
#colormask None
#zwrite On
void main()
{
    if (texture(_MainTex, uv).a < 0.99) discard;
    gl_FragDepth = texture(_SourceDepth, uv).r;
}
