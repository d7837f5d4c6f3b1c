#property texture _Sky Gray
#property vector _SkyTint 0 0 0 0       // a song's night, and whether there is one
#include "Stage/Air"
#cull Off
#queue 2400
#include "Stage/Standing"
void main()
{
    vec3 sky = texture(_Sky, on).rgb;
    sky = mix(sky, _SkyTint.rgb * dot(sky, vec3(1.4, 3.2, 1.6)) * 2.2, 0.8 * _SkyTint.a);
    result = vec4(mix(sky, _FogColor.rgb, 0.55 * exp(-max(0.0, place.y) / 5.0)), 0.0);
}
