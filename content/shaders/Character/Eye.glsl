// The white is paint. The iris lies on it and moves with the look, the lights are a picture of their own on top.
#property texture _Palette White
#property texture _Iris Clear
#property texture _Lights Clear
#property float _CharaShaderMaxBrightness 1
#property vector g_UVOffsetScale 0 0 1 1        // where the iris looks, and how much smaller than usual it is
#property vector g_UVRotation 0 0 0 0           // of the lights, in degrees to the left
#property vector g_UVHighlightOffset 0 0 0 0
#property int _MirrorHighlight 0
#property color _ChangeColor 00000000
#property float _GlowRatio 0
#property float _HighlightGlow 1
#property color _HighlightColor FFFFFF
#property float _HighlightFade 0
#property float _CharaShaderTime 0              // seconds
#property int _StencilValue 1                  // his hair's
#queue 2010
#include "Character/Depth"
#include "Character/KeyLight"
#include "Character/Modes"

varying vec3 place, direction;
varying vec2 picture;
varying float belowLid;
flat varying float paintNumber;

#ifdef VERTEX
void draw(float nearer)
{
    mat4 way = toWorld();
    place = (way * vec4(position, 1.0)).xyz;
    direction = mat3(way) * normal;
    picture = uv0.xy;
    belowLid = uv1.y;
    paintNumber = uv1.x;
    gl_Position = toClip(place, uv0.z + nearer);
}
#endif
#ifdef FRAGMENT
vec3 paintRow(int row) { return texelFetch(_Palette, ivec2(int(paintNumber + 0.5), textureSize(_Palette, 0).y - 1 - row), 0).rgb; }
vec3 over(vec3 ground, vec4 color) { return mix(ground, color.rgb, color.a); }

vec3 eye()
{
    vec2 onIris = (picture - 0.5 - g_UVOffsetScale.xy) * min(g_UVOffsetScale.zw, 100.0);
    vec3 color = mix(paintRow(1), paintRow(0), smoothstep(0.0042, 0.0056, belowLid));
    vec4 iris = texture(_Iris, onIris + 0.5);
    iris.rgb = mix(iris.rgb, _ChangeColor.rgb, _ChangeColor.a);
    color = over(color, iris) * keyLight() + iris.rgb * iris.a * _GlowRatio;

    float turn = radians(g_UVRotation.x), s = sin(turn), c = cos(turn);
    // Light on something wet is never quite still.
    vec2 shimmer = vec2(sin(_CharaShaderTime * 2.3), sin(_CharaShaderTime * 3.1)) * vec2(0.018, 0.014);
    vec2 onLights = (onIris - g_UVHighlightOffset.xy - shimmer) * (1.0 + 0.03 * sin(_CharaShaderTime * 1.7));
    onLights = vec2(onLights.x * c + onLights.y * s, onLights.y * c - onLights.x * s);
    if (_MirrorHighlight != 0) onLights.x = -onLights.x;
    vec4 lights = texture(_Lights, onLights + 0.5);
    color = over(color, lights * vec4(_HighlightColor.rgb * _HighlightGlow, _HighlightColor.a * (1.0 - _HighlightFade)));
    return min(color, _CharaShaderMaxBrightness);
}
#endif

#cull Off
#pass Surface
#stencil 0 Always Replace
#vertex
void main() { draw(0.0); }
#fragment
void main() { result = inMode(vec4(eye(), 1.0), vec3(1.0), 0.0); }

#pass ThroughHair
#include "Character/ThroughHair"
#vertex
void main() { draw(0.045); }
#fragment
void main() { result = inMode(vec4(eye(), throughHair(place, direction)), vec3(1.0), 0.0); }
