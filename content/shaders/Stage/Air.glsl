// Haze between viewer and stage. It is thicker near the ground, so that far things stand in light mist.
#property color _FogColor CFE6FB
#property float _FogDensity 0.012       // per metre
#property float _FogHeight 9            // metres until the haze has thinned out to a third

// Lamps pierce the haze: for them a part of it counts.
vec3 throughAir(vec3 light, vec3 place, float part)
{
    float way = max(0.0, distance(place, _CameraPosition) - 8.0);
    float share = 1.0 - exp(-way * _FogDensity * exp(-max(0.0, place.y) / _FogHeight));
    return mix(light, _FogColor.rgb, share * part);
}
