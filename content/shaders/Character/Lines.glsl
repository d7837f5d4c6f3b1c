// Lashes, lids and brows: ink that shows faintly through the fringe.
#property texture _Palette White
#property float _CharaShaderMaxBrightness 1
#property int _StencilValue 1                  // his hair's
#property int _CharaLineDisableRightSide 0      // something covers this eye
#property int _CharaLineDisableLeftSide 0
#queue 2020
#include "Character/Depth"
#include "Character/KeyLight"
#include "Character/Modes"

flat varying float paintNumber;
varying vec3 place, direction;

#ifdef VERTEX
void draw(float nearer)
{
    mat4 way = toWorld();
    place = (way * vec4(position, 1.0)).xyz;
    direction = mat3(way) * normal;
    paintNumber = uv1.x;
    bool isHidden = (position.x > 0.0 ? _CharaLineDisableRightSide : _CharaLineDisableLeftSide) != 0;
    gl_Position = isHidden ? vec4(2.0, 2.0, 2.0, 1.0) : toClip(place, uv0.z + nearer);
}
#endif
#ifdef FRAGMENT
vec3 ink()
{
    vec3 color = texelFetch(_Palette, ivec2(int(paintNumber + 0.5), textureSize(_Palette, 0).y - 1), 0).rgb;
    return min(color * keyLight(), _CharaShaderMaxBrightness);
}
#endif

#cull Off
#pass Surface
#stencil 0 Always Replace
#vertex
void main() { draw(0.0); }
#fragment
void main() { result = inMode(vec4(ink(), 1.0), vec3(1.0), 0.0); }

#pass ThroughHair
#include "Character/ThroughHair"
#vertex
void main() { draw(0.045); }
#fragment
void main() { result = inMode(vec4(ink(), throughHair(place, direction)), vec3(1.0), 0.0); }
