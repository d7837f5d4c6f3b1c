// A lamp's glowing face: in one colour, or with rows of colours and brightnesses that run along it.
#property texture _EmissionMap White
#property vector _SourceColor
#property vector[10] _Colors
#property float _ColorCount 1
#property float _ColorRate 0
#property float _UVRateScale 1
#property float _IsLoop 0
#property float _IsBlend 1
#property float _IsResetLoopEnd 0
#property vector[10] _Lightnesses
#property float _LightnessCount 1
#property float _LightnessRate 0
#property float _LightnessUVRateScale 1
#property float _IsLightnessLoop 0
#property float _IsLightnessBlend 1
#property float _IsLightnessResetLoopEnd 0
#keywords _VERTICAL _HORIZONTAL _USE_LIGHTNESS_BLEND _USE_LIGHTNESS_AS_ALPHA_CUT
#cull Off
#pass Surface
varying vec2 at;
#vertex
void main() { at = uv0.xy; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
// Where a place lies in a row: the entry, and how far it is from there to the next.
vec2 entryAt(float place, float count, float isLoop, float isBlend, float isResetLoopEnd)
{
    // Where they blend, the last one is an end and has no width, unless the first follows it.
    float length = isBlend < 0.5 || (isLoop > 0.5 && isResetLoopEnd < 0.5) ? count : max(count - 1.0, 1.0);
    float entry = (isLoop > 0.5 ? fract(place) : clamp(place, 0.0, 0.999)) * length;
    return vec2(floor(entry), isBlend > 0.5 ? fract(entry) : 0.0);
}
int after(float entry, float count) { return int(entry + 1.5 > count ? 0.0 : entry + 1.0); }
void main()
{
    vec4 light = _SourceColor;
#if defined(_VERTICAL) || defined(_HORIZONTAL)
#ifdef _VERTICAL
    float along = at.y;
#else
    float along = at.x;
#endif
    vec2 color = entryAt(along * _UVRateScale + _ColorRate, _ColorCount, _IsLoop, _IsBlend, _IsResetLoopEnd);
    light = mix(_Colors[int(color.x)], _Colors[after(color.x, _ColorCount)], color.y);
#ifdef _USE_LIGHTNESS_BLEND
    vec2 bright = entryAt(along * _LightnessUVRateScale + _LightnessRate, _LightnessCount, _IsLightnessLoop, _IsLightnessBlend, _IsLightnessResetLoopEnd);
    float strength = mix(_Lightnesses[int(bright.x)].x, _Lightnesses[after(bright.x, _LightnessCount)].x, bright.y);
    light.rgb *= strength;
#ifdef _USE_LIGHTNESS_AS_ALPHA_CUT
    if (strength < 0.004) discard;
#endif
#endif
#endif
    result = vec4(light.rgb * texture(_EmissionMap, at).rgb, 0.0);
}
