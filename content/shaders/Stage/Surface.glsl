// Seats, casings, flags: two soft tones, then air. The colours' alpha is the share that shines by itself.
#property vector _StageLightDir 0.42 0.62 0.8 0
#property color _StageLight FFFFFF
#property color _StageShade A9B9E0
#property color _LampLight E6F0FD
#property float _LampStrength 1
#keywords WAVES
#include "Stage/Air"
#cull Off
#queue 2200

#pass Surface
varying vec3 place, direction;
varying vec4 paint;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    direction = normal;
#ifdef WAVES
    // uv0.x: metres from the pole.
    float swing = sin(uv0.x * 5.0 - _Time * 5.0 - position.x * 2.0) * uv0.x;
    place += vec3(0.0, 0.10 * swing - 0.16 * uv0.x * uv0.x, 0.25 * swing);
    if (uv0.x > 0.0) direction = normalize(vec3(-0.35 * swing, 0.2, 1.0));
#endif
    paint = vec4(toLinear(color.rgb), color.a);
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec3 normal = normalize(direction);
    if (dot(normal, _CameraPosition - place) < 0.0) normal = -normal;
    float lit = smoothstep(-0.05, 0.25, dot(normal, normalize(_StageLightDir.xyz)));
    vec3 light = paint.rgb * mix(_StageShade.rgb, _StageLight.rgb, lit);
    light = mix(light, paint.rgb * _LampLight.rgb * _LampStrength, paint.a);
    result = vec4(throughAir(light, place, 1.0 - 0.5 * paint.a), 0.0);
}
