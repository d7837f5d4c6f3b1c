// The pictures that lie over each other on a screen. Its view writes all of these values and keywords.
// Before including it, a shader may define TILES, the number of cells that the screen is divided into.
#property vector _Color 1 1 1 1
#property vector _AdditiveColor 0 0 0 1
#property float _ColorMultiplier 1
#property float _ColorLimit 2
#property texture _GridTex White            // a lamp, repeated over the whole screen
#property vector _GridTex_ST 1 1 0 0
#property matrix _ScreenTransform           // moves everything on the screen
#keywords ENABLE_GRID
#property texture _MainTex Clear
#property vector _Tex1Color 1 1 1 1
#property matrix _Tex1Transform
#property vector _Tex1CellUV 0 0 1 1
#property vector _Tex1MixParams 0 0 0 0
#property texture _Tex1Lut White
#property matrix _Tex1LoopTransform
#property vector _Tex1LoopShift 0 0 0 0
#property float _Tex1BlendMode 1
#keywords TEXTURE1_UV TEXTURE1_UV_MIX TEXTURE1_LOOP TEXTURE1_LOOP_MIX TEXTURE1_LUT_XY_TO_UV _TEXTURE1_BLEND_ALPHA _TEXTURE1_BLEND_PMA
#property texture _MainTex2 Clear
#property vector _Tex2Color 1 1 1 1
#property matrix _Tex2Transform
#property vector _Tex2CellUV 0 0 1 1
#property vector _Tex2MixParams 0 0 0 0
#property texture _Tex2Lut White
#property matrix _Tex2LoopTransform
#property vector _Tex2LoopShift 0 0 0 0
#property float _Tex2BlendMode 1
#keywords TEXTURE2_UV TEXTURE2_UV_MIX TEXTURE2_LOOP TEXTURE2_LOOP_MIX TEXTURE2_LUT_XY_TO_UV _TEXTURE2_BLEND_ALPHA _TEXTURE2_BLEND_PMA
#property texture _MainTex3 Clear
#property vector _Tex3Color 1 1 1 1
#property matrix _Tex3Transform
#property vector _Tex3CellUV 0 0 1 1
#property vector _Tex3MixParams 0 0 0 0
#property texture _Tex3Lut White
#property matrix _Tex3LoopTransform
#property vector _Tex3LoopShift 0 0 0 0
#property float _Tex3BlendMode 1
#keywords TEXTURE3_UV TEXTURE3_UV_MIX TEXTURE3_LOOP TEXTURE3_LOOP_MIX TEXTURE3_LUT_XY_TO_UV _TEXTURE3_BLEND_ALPHA _TEXTURE3_BLEND_PMA

#ifdef FRAGMENT
// A cell of a film melts into the next. Beyond the edges is nothing.
vec4 once(sampler2D sheet, mat4 way, vec4 cell, vec4 mixing, vec2 at)
{
    vec2 p = (way * vec4(at, 0.0, 1.0)).xy, inside = clamp(min(p - cell.xy, cell.xy + cell.zw - p) / fwidth(p) + 1.0, 0.0, 1.0);
    vec4 seen = texture(sheet, p);
    if (mixing.z > 0.0) seen = mix(seen, texture(sheet, p + mixing.xy), mixing.z);
    return seen * inside.x * inside.y;
}

// At the jump from one repetition to the next the card would choose a smaller copy.
vec4 again(sampler2D sheet, vec4 cell, vec4 mixing, vec2 p)
{
    vec2 along = dFdx(p) * cell.zw, up = dFdy(p) * cell.zw;
    p = cell.xy + fract(p) * cell.zw;
    vec4 seen = textureGrad(sheet, p, along, up);
    return mixing.z > 0.0 ? mix(seen, textureGrad(sheet, p + mixing.xy, along, up), mixing.z) : seen;
}

#ifdef TILES
vec4 repeated(sampler2D sheet, mat4 way, mat4 period, vec4 shift, vec4 cell, vec4 mixing, vec2 at)
{
    vec2 p = (period * vec4(at * TILES, 0.0, 1.0)).xy;
    return again(sheet, cell, mixing, p + shift.xy * floor(p.yx));
}
#else
vec4 repeated(sampler2D sheet, mat4 way, mat4 period, vec4 shift, vec4 cell, vec4 mixing, vec2 at)
{
    return again(sheet, cell, mixing, (way * vec4(at, 0.0, 1.0)).xy);
}
#endif

// Red and green are a place in a table of colours.
vec4 inColors(sampler2D table, vec4 seen) { return texture(table, seen.rg) * seen.a; }

vec4 multiplied(vec4 layer) { return vec4(layer.rgb * layer.a, layer.a); }

// What is below is multiplied by its alpha already. Modes: 0 the layer isn't yet, 1 it is, 2 it only adds light.
vec4 over(vec4 below, vec4 layer, float mode)
{
    if (mode < 0.5) layer.rgb *= layer.a;
    return layer + below * (mode > 1.5 ? 1.0 : 1.0 - layer.a);
}

// Only films whose cells melt into each other are read twice.
#if defined(TEXTURE1_UV_MIX) || defined(TEXTURE1_LOOP_MIX)
#define MIXING1 _Tex1MixParams
#else
#define MIXING1 vec4(0.0)
#endif
#if defined(TEXTURE2_UV_MIX) || defined(TEXTURE2_LOOP_MIX)
#define MIXING2 _Tex2MixParams
#else
#define MIXING2 vec4(0.0)
#endif
#if defined(TEXTURE3_UV_MIX) || defined(TEXTURE3_LOOP_MIX)
#define MIXING3 _Tex3MixParams
#else
#define MIXING3 vec4(0.0)
#endif

// All layers, each at its own place of the screen, 0 to 1. The colours of the upper ones are multiplied by their alpha already.
vec4 layers(vec2 first, vec2 second, vec2 third)
{
    vec4 film = vec4(0.0), seen;
#if defined(TEXTURE1_UV) || defined(TEXTURE1_UV_MIX)
    seen = once(_MainTex, _Tex1Transform, _Tex1CellUV, MIXING1, first);
#elif defined(TEXTURE1_LOOP) || defined(TEXTURE1_LOOP_MIX)
    seen = repeated(_MainTex, _Tex1Transform, _Tex1LoopTransform, _Tex1LoopShift, _Tex1CellUV, MIXING1, first);
#else
    seen = vec4(0.0);
#endif
#ifdef TEXTURE1_LUT_XY_TO_UV
    seen = inColors(_Tex1Lut, seen);
#endif
    seen *= _Tex1Color;
#ifdef _TEXTURE1_BLEND_ALPHA
    seen = multiplied(seen);
#endif
    film = over(film, seen, _Tex1BlendMode);
#if defined(TEXTURE2_UV) || defined(TEXTURE2_UV_MIX)
    seen = once(_MainTex2, _Tex2Transform, _Tex2CellUV, MIXING2, second);
#elif defined(TEXTURE2_LOOP) || defined(TEXTURE2_LOOP_MIX)
    seen = repeated(_MainTex2, _Tex2Transform, _Tex2LoopTransform, _Tex2LoopShift, _Tex2CellUV, MIXING2, second);
#else
    seen = vec4(0.0);
#endif
#ifdef TEXTURE2_LUT_XY_TO_UV
    seen = inColors(_Tex2Lut, seen);
#endif
    if (_Tex2BlendMode < 0.5) seen = multiplied(seen);
    seen *= _Tex2Color;
#ifdef _TEXTURE2_BLEND_ALPHA
    seen = multiplied(seen);
#endif
    film = over(film, seen, max(_Tex2BlendMode, 1.0));
#if defined(TEXTURE3_UV) || defined(TEXTURE3_UV_MIX)
    seen = once(_MainTex3, _Tex3Transform, _Tex3CellUV, MIXING3, third);
#elif defined(TEXTURE3_LOOP) || defined(TEXTURE3_LOOP_MIX)
    seen = repeated(_MainTex3, _Tex3Transform, _Tex3LoopTransform, _Tex3LoopShift, _Tex3CellUV, MIXING3, third);
#else
    seen = vec4(0.0);
#endif
#ifdef TEXTURE3_LUT_XY_TO_UV
    seen = inColors(_Tex3Lut, seen);
#endif
    if (_Tex3BlendMode < 0.5) seen = multiplied(seen);
    seen *= _Tex3Color;
#ifdef _TEXTURE3_BLEND_ALPHA
    seen = multiplied(seen);
#endif
    film = over(film, seen, max(_Tex3BlendMode, 1.0));
    return film;
}

vec4 layers(vec2 at)
{
    at = (_ScreenTransform * vec4(at, 0.0, 1.0)).xy;
    return layers(at, at, at);
}

// The screen's own colour over them, and between its lamps the dark.
vec4 onScreen(vec4 film, vec2 at)
{
    vec3 light = film.rgb * _Color.rgb * _ColorMultiplier + _AdditiveColor.rgb;
#ifdef ENABLE_GRID
    light *= texture(_GridTex, at * _GridTex_ST.xy + _GridTex_ST.zw).rgb;
#endif
    return vec4(min(light, vec3(_ColorLimit)), film.a * _Color.a);
}
#endif
