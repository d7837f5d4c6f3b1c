// Makes a shadow soft: smaller and smaller pictures of it are laid over it again, as many as the blur is wide at a place.
#property texture _MainTex Black
#property vector _BlurAmount 0 0 0 1            // halvings: more to the right, more upwards, -, at the lower left corner
#property float _MaxBlurSize 4
#property float _MipLevel 0

#ifdef FRAGMENT
uniform vec4 _MainTex_Size;

vec4 around(vec2 at, float way)
{
    vec2 a = _MainTex_Size.zw * way, b = a * vec2(1.0, -1.0);
    return (texture(_MainTex, at - a) + texture(_MainTex, at - b) + texture(_MainTex, at + b) + texture(_MainTex, at + a)) * 0.25;
}
#endif

#fullscreen Halve
void main() { result = around(uv, 1.0); }

#fullscreen Double
#blend SourceAlpha OneMinusSourceAlpha
void main()
{
    float size = min(dot(_BlurAmount.xy, uv) + _BlurAmount.w, _MaxBlurSize);
    result = vec4(around(uv, 0.5).rgb, clamp(size - _MipLevel, 0.0, 1.0));
}
