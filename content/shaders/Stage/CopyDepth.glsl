// How far away things are, evenly from the near plane to the far one.
#property texture _SourceDepth White
#property float _MainCameraNearClipPlane 0.1
#property float _MainCameraFarClipPlane 100

#fullscreen Copy
void main()
{
    float near = _MainCameraNearClipPlane, far = _MainCameraFarClipPlane;
    float way = near * far / (far - texture(_SourceDepth, uv).r * (far - near));
    result = vec4((way - near) / (far - near));
}
