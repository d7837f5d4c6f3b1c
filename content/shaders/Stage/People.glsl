// Spectators are a drawn strip, coloured by the light of the scene.
#property texture _Crowd Clear
#property color _PeopleColor 1B2468
#include "Stage/Air"
#cull Off
#queue 2900
#zwrite Off
#blend SourceAlpha OneMinusSourceAlpha Zero One
#pass Surface
varying vec3 place;
varying vec2 on;
varying vec3 tone;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    // Rows hop in turns on the beat.
    on = vec2(uv0.x / 16.0, uv0.y);
    tone = toLinear(color.rgb);
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec4 texel = texture(_Crowd, on);
    result = vec4(throughAir(texel.rgb * tone * _PeopleColor.rgb, place, 1.0), texel.a);
}
