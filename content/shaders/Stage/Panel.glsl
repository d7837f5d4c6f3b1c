// A wall of 27 × 12 panels of coloured glass. uv0: place on the wall, 0 to 1.
#property color[324] _PanelColors           // row by row from below
#property vector _AllPanelColor 1 1 1 1     // multiplied by its alpha
#property texture _CellTex White            // one panel
#property color _SpecularColor 000000
#property color _SpecularAdditiveColor 000000
#property float _SpecularPower 6
#property vector _LightDirection 0 0 1 0
#property float _ZWrite 1
#property float _DstBlend 0
#keywords SPECULAR
#define TILES vec2(27.0, 12.0)
#include "Stage/Layers"
#cull Off
#zwrite [_ZWrite]
#blend One [_DstBlend]

#pass Surface
varying vec3 place, facing;
varying vec2 on;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    facing = mat3(toWorld()) * normal;
    on = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main()
{
    vec2 cell = clamp(on, 0.0, 0.9999) * TILES;
    vec3 glass = _PanelColors[int(cell.x) + 27 * int(cell.y)].rgb * texture(_CellTex, fract(cell)).rgb;
    vec3 light = glass * _AllPanelColor.rgb;
#ifdef SPECULAR
    vec3 mirrored = reflect(normalize(place - _CameraPosition), normalize(facing));
    float shine = pow(max(dot(mirrored, normalize(_LightDirection.xyz)), 0.0), _SpecularPower);
    light += (glass * _SpecularColor.rgb + _SpecularAdditiveColor.rgb) * shine * _AllPanelColor.a;
#endif
    vec4 film = onScreen(layers(on), on);
    result = vec4(light * (1.0 - film.a) + film.rgb, _AllPanelColor.a);
}
