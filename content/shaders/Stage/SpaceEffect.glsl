// Haze and coloured light in the depth of the stage. Alpha, which marks the performers, stays as it is.
#property texture _MainTex Black
#property texture _SourceDepth White
#keywords COPY_DEPTH FOG FOG_2_COLORS BACK_FLARE BACK_FLARE_2_COLORS SCREEN_EFFECT SCREEN_EFFECT_2_COLORS OVERLAY OVERLAY_2_COLORS
#keywords HEIGHT_FOG HEIGHT_FOG_1_BOUNDARY HEIGHT_FOG_2_BOUNDARY
#property matrix _FogTransform
#property matrix _BackFlareTransform
#property matrix _ScreenEffectTransform
#property matrix _OverlayTransform
#property vector _FogColor1
#property vector _BackFlareColor1
#property vector _ScreenEffectColor1
#property vector _OverlayColor1
#property vector _FogColor2
#property vector _BackFlareColor2
#property vector _ScreenEffectColor2
#property vector _OverlayColor2
#property vector _FogDepth
#property vector _BackFlareDepth
#property vector _ScreenEffectDepth
#property vector _OverlayDepth
#property vector _CameraPos
#property matrix _LookUvMatrix
#property vector _HeightFogVector
#property vector _HeightFogColor
#property float _HeightFogCoefficient 0
#property vector _HeightFogBoundary1Axis
#property vector _HeightFogBoundary2Axis

#ifdef FRAGMENT
// How thick a shape is at a place of the picture, for something that lies "way" metres from the camera. x: 0 at its edge, 1 in its middle.
vec2 flare(mat4 shape, vec4 depth, vec2 at, float way)
{
    float middle = clamp(1.0 - length((shape * vec4(at, 0.0, 1.0)).xy), 0.0, 1.0);
    return vec2(middle, middle * middle * (3.0 - 2.0 * middle) * clamp(depth.x + depth.y * way, 0.0, 1.0));
}

vec3 through(vec3 light, vec4 color, float share) { return light * (1.0 - color.a * share) + color.rgb * share; }
vec3 onto(vec3 light, vec4 color, float share) { return light + color.rgb * share; }

// Light that gathers along a ray through haze which thins out exponentially.
vec3 heightFog(vec3 light, vec2 at, float way)
{
    vec3 ray = (_LookUvMatrix * vec4(at, 0.0, 1.0)).xyz;
    float from = 0.0, to = way;
#if defined HEIGHT_FOG_1_BOUNDARY || defined HEIGHT_FOG_2_BOUNDARY
    float here = dot(_HeightFogBoundary1Axis, vec4(_CameraPos.xyz, 1.0)), speed = dot(_HeightFogBoundary1Axis.xyz, ray);
    vec2 walls = (vec2(-1.0, 1.0) - here) / (abs(speed) < 1e-5 ? 1e-5 : speed);
    from = max(from, min(walls.x, walls.y));
    to = min(to, max(walls.x, walls.y));
#endif
#ifdef HEIGHT_FOG_2_BOUNDARY
    here = dot(_HeightFogBoundary2Axis, vec4(_CameraPos.xyz, 1.0));
    speed = dot(_HeightFogBoundary2Axis.xyz, ray);
    walls = (vec2(-1.0, 1.0) - here) / (abs(speed) < 1e-5 ? 1e-5 : speed);
    from = max(from, min(walls.x, walls.y));
    to = min(to, max(walls.x, walls.y));
#endif
    float rise = dot(_HeightFogVector.xyz, ray);
    float amount = abs(rise) < 1e-4 ? to - from : (exp(-rise * from) - exp(-rise * to)) / rise;
    float share = 1.0 - exp(-max(amount, 0.0) * _HeightFogCoefficient * length(ray));
    return through(light, _HeightFogColor, to > from ? share : 0.0);
}

vec4 spaced(vec2 at)
{
    vec4 scene = texture(_MainTex, at);
    float depth = texture(_SourceDepth, at).r, way = _Projection[3][2] / (depth * 2.0 - 1.0 + _Projection[2][2]);
    vec3 light = scene.rgb;
    vec2 shape;
#if defined HEIGHT_FOG || defined HEIGHT_FOG_1_BOUNDARY || defined HEIGHT_FOG_2_BOUNDARY
    light = heightFog(light, at, way);
#endif
#if defined FOG || defined FOG_2_COLORS
    shape = flare(_FogTransform, _FogDepth, at, way);
#ifdef FOG_2_COLORS
    light = through(light, _FogColor1 + _FogColor2 * (1.0 - shape.x), shape.y);
#else
    light = through(light, _FogColor1, shape.y);
#endif
#endif
#if defined BACK_FLARE || defined BACK_FLARE_2_COLORS
    shape = flare(_BackFlareTransform, _BackFlareDepth, at, way);
#ifdef BACK_FLARE_2_COLORS
    light = onto(light, _BackFlareColor1 + _BackFlareColor2 * (1.0 - shape.x), shape.y);
#else
    light = onto(light, _BackFlareColor1, shape.y);
#endif
#endif
#if defined SCREEN_EFFECT || defined SCREEN_EFFECT_2_COLORS
    shape = flare(_ScreenEffectTransform, _ScreenEffectDepth, at, way);
#ifdef SCREEN_EFFECT_2_COLORS
    vec3 screen = (_ScreenEffectColor1 + _ScreenEffectColor2 * (1.0 - shape.x)).rgb;
#else
    vec3 screen = _ScreenEffectColor1.rgb;
#endif
    light += screen * shape.y * max(1.0 - light, 0.0);
#endif
#if defined OVERLAY || defined OVERLAY_2_COLORS
    shape = flare(_OverlayTransform, _OverlayDepth, at, way);
#ifdef OVERLAY_2_COLORS
    light = through(light, _OverlayColor1 + _OverlayColor2 * (1.0 - shape.x), shape.y);
#else
    light = through(light, _OverlayColor1, shape.y);
#endif
#endif
#ifdef COPY_DEPTH
    gl_FragDepth = depth;
#endif
    return vec4(light, scene.a);
}
#endif

#fullscreen AfterForwardAlpha
#zwrite On
void main() { result = spaced(uv); }

#fullscreen AfterEverything
void main() { result = spaced(uv); }
