// A disc of glass: it enlarges the solid things behind it.
#property texture _LiveGrabOpaqueTexture Black
#include "Stage/Air"
#cull Off
#queue 2950

#pass Surface
varying vec2 on;
#vertex
void main()
{
    on = uv0.xy * 2.0 - 1.0;
    gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0);
}
#fragment
void main()
{
    float away = length(on);
    if (away > 1.0) discard;
    vec2 at = gl_FragCoord.xy * _TargetSize.zw - on * 0.05 * (1.0 - away * away);
    vec3 light = texture(_LiveGrabOpaqueTexture, at).rgb;
    result = vec4(mix(light, vec3(0.75, 0.9, 1.0), smoothstep(0.9, 0.97, away)), 0.0);
}
