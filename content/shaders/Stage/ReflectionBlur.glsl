// Softens what a polished floor mirrors. Each level has half the pixels of the one before.
#property texture _MainTex Black
#property float _MipLevel 0
#property vector _BlurAmount 1 0 0 0.5          // levels more where one looks along the floor; levels everywhere
#property float _MaxBlurSize 4
#property vector _ReflectionPlane 0 1 0 0       // the floor's normal, as the camera sees it
#property vector _SceneCameraFOV 1 1 0 0        // half the picture's width and height at a distance of 1

#fullscreen Down
uniform vec4 _MainTex_Size;
void main()
{
    vec2 a = _MainTex_Size.zw * vec2(0.5, 1.0), b = a * vec2(1.0, -1.0);
    result = (texture(_MainTex, uv - a) + texture(_MainTex, uv - b) + texture(_MainTex, uv + b) + texture(_MainTex, uv + a)) * 0.25;
}

// Lies over the sharper level as thickly as the place is blurred. Light is smeared towards the viewer.
#fullscreen Up
#blend SourceAlpha OneMinusSourceAlpha Zero One
uniform vec4 _MainTex_Size;
void main()
{
    vec2 a = _MainTex_Size.zw * vec2(0.5, 1.5), b = a * vec2(1.0, -1.0);
    vec4 wide = (texture(_MainTex, uv - a) + texture(_MainTex, uv - b) + texture(_MainTex, uv + b) + texture(_MainTex, uv + a)) * 0.25;
    vec3 look = normalize(vec3((uv * 2.0 - 1.0) * _SceneCameraFOV.xy, -1.0));
    float levels = min(_BlurAmount.w + _BlurAmount.x * (1.0 - abs(dot(look, _ReflectionPlane.xyz))), _MaxBlurSize);
    result = vec4(wide.rgb, clamp(levels - _MipLevel, 0.0, 1.0));
}
