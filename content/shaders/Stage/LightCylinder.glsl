// A light that stands in fog: the nearer to it, the brighter the fog.
#property texture _MainTex White
#property float _TextureEffect 0
#property float _SceneTime 0                // the fog drifts round with the show
#property vector _LightColor 1 1 1 1
#property vector _LightPosition 0 0 0 0     // in the cylinder's own space
#property vector _FogColor 0 0 0 1
#property float _Density 1
#property float _AmbientEffect 0
#property float _Scale 1
#property float _Softness 1
#property float _DepthThreshold 0
#property float _DepthRange 1
#keywords _FADE_DEPTH
#cull Back
#queue 2905
#zwrite Off
#blend One OneMinusSourceAlpha Zero One
#pass Surface
varying vec3 place, toViewer, inSpace;
varying vec2 on;
#vertex
void main()
{
    mat4 way = toWorld();
    place = (way * vec4(position, 1.0)).xyz;
    inSpace = position;
    toViewer = _CameraPosition - place;
    on = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec3 normal = normalize(vec3(inSpace.x, 0.0, inSpace.z));
    float through = pow(abs(dot(normal, normalize(vec3(toViewer.x, 0.0, toViewer.z)))), max(_Softness, 0.01));
    float share = (1.0 - exp(-through * _Density * _Scale)) * mix(1.0, texture(_MainTex, on + vec2(0.01 * _SceneTime, 0.0)).r, _TextureEffect);
    share *= smoothstep(0.0, 0.25, 0.5 - abs(on.y - 0.5));
#ifdef _FADE_DEPTH
    share *= clamp((length(toViewer) - _DepthThreshold) / _DepthRange, 0.0, 1.0);
#endif
    vec3 from = inSpace - _LightPosition.xyz;
    vec3 light = _LightColor.rgb / (1.0 + 6.0 * dot(from, from)) + _FogColor.rgb * _AmbientEffect;
    result = vec4(light * share, share * 0.3 * _AmbientEffect);
}
