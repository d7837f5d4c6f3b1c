// Other ways to draw all characters at once, for pictures that want only a part of them.
#property color _OverrideColor FFFFFF
#property int _ForceConstant 0              // no light and shade
#property int _ForceNoOutline 0
#property int _DisableDropShadow 0
#property int _RenderAsSolidColor 0
#property int _RenderOutlineOnly 0          // what they surround still covers what is behind
#property int _RenderOutlineAsSolidColor 0
#property int _RenderDropShadowColor 0
#property int _RenderDropShadowMask 0

#ifdef FRAGMENT
// What a point shows instead of its colour; "shadow" is how much of another part's shadow lies on it.
vec4 inMode(vec4 color, vec3 shadowColor, float shadow)
{
    if (_RenderOutlineOnly != 0) return vec4(0.0);
    if (_RenderAsSolidColor != 0) return _OverrideColor * vec4(1.0, 1.0, 1.0, color.a);
    if (_RenderDropShadowColor != 0) return vec4(mix(vec3(1.0), shadowColor, shadow), color.a);
    if (_RenderDropShadowMask != 0) return vec4(vec3(shadow), color.a);
    return color;
}
#endif
