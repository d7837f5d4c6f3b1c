#property texture _Sky Gray
#property vector _SkyTint 0 0 0 0       // a song's night, and whether there is one
#include "Stage/Air"
#cull Off
#queue 2400
#pass Surface
varying vec3 place;
varying vec2 on;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    on = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec3 sky = texture(_Sky, on).rgb;
    sky = mix(sky, _SkyTint.rgb * dot(sky, vec3(1.4, 3.2, 1.6)) * 2.2, 0.8 * _SkyTint.a);
    result = vec4(mix(sky, _FogColor.rgb, 0.55 * exp(-max(0.0, place.y) / 5.0)), 0.0);
}
