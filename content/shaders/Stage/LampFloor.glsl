// Lamps in the floor: those that are dark have a colour too, and light that plays on the floor lies over them.
#property vector _OffScreenColor 0.03 0.03 0.03 1
#property float _FloorEffectBlendRate 1
#property texture _FloorEffectTex Black
#property matrix _FloorEffectCameraVP       // from the world to that picture
#include "Stage/Layers"
#include "Stage/Air"
#cull Off
#queue 2350

#include "Stage/Standing"
void main()
{
    vec3 film = layers(on).rgb * _Color.rgb * _ColorMultiplier + _AdditiveColor.rgb;
#ifdef ENABLE_GRID
    vec3 lamp = texture(_GridTex, on * _GridTex_ST.xy + _GridTex_ST.zw).rgb;
    film = (_OffScreenColor.rgb * 0.25 + film) * lamp;
#endif
    vec2 above = (_FloorEffectCameraVP * vec4(place, 1.0)).xy;
    film += texture(_FloorEffectTex, above * 0.5 + 0.5).rgb * _FloorEffectBlendRate * step(max(abs(above.x), abs(above.y)), 1.0);
    result = vec4(throughAir(film, place, 0.25), 0.0);
}
