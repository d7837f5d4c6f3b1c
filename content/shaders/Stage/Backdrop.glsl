#property texture _Sky Gray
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
void main() { result = vec4(mix(texture(_Sky, on).rgb, _FogColor.rgb, 0.55 * exp(-max(0.0, place.y) / 5.0)), 0.0); }
