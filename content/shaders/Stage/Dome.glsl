// A wall of cells all round the stage. uv0: cell and place within it, weighted by z; w rises from pole to pole.
#property float _Division 24
#property vector _FadeColor0 1 1 1 1
#property vector _FadeColor1 1 1 1 1
#property vector _FadeColor2 1 1 1 1
#property vector _FadeAdditive0 0 0 0 0
#property vector _FadeAdditive1 0 0 0 0
#property vector _FadeAdditive2 0 0 0 0
#property vector _FadeRange0 0 0 0 0
#property vector _FadeRange1 0 0 0 0
#property vector _FadeRange2 0 0 0 0
#define TILES vec2(_Division)
#include "Stage/Layers"
#cull Off
#queue 2450

#pass Surface
varying vec4 on;
#vertex
void main()
{
    on = uv0;
    gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0);
}
#fragment
vec3 faded(vec3 light, vec2 at, vec4 color, vec4 additive, vec4 range)
{
    vec2 away = abs(at - range.xy);
    away.x = min(away.x, 1.0 - away.x);     // round the circle
    away /= max(range.zw, vec2(0.0001));
    float share = range.z > 0.0 ? clamp(1.0 - dot(away, away), 0.0, 1.0) : 0.0;
    return mix(light, light * color.rgb + additive.rgb, share);
}

void main()
{
    vec2 cell = on.xy / on.z, at = cell / _Division;
    vec3 light = onScreen(layers(at), cell / 2.0).rgb;
    vec2 field = vec2(fract(at.x), on.w);
    light = faded(light, field, _FadeColor0, _FadeAdditive0, _FadeRange0);
    light = faded(light, field, _FadeColor1, _FadeAdditive1, _FadeRange1);
    light = faded(light, field, _FadeColor2, _FadeAdditive2, _FadeRange2);
    result = vec4(light, 0.0);
}
