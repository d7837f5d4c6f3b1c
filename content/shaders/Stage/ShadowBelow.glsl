// What performers leave on the ground: dark where they touch it, and the shadow that the key light throws.
#property texture _FloorShadow Black        // red: how near the body is to the floor; green: the shadow that the key light throws
#property float _ContactStrength 0.5
#property float _ThrownStrength 0.42

#ifdef FRAGMENT
vec2 shadowBelow(vec3 place)
{
    float aside = max(abs(place.x), abs(place.z));
    if (aside >= 2.4) return vec2(0.0);
    // Towards the edge of what the picture holds, shadows fade: nobody sees where they are cut.
    vec2 shadow = texture(_FloorShadow, place.xz / 4.8 + 0.5).rg * (1.0 - smoothstep(1.9, 2.4, aside));
    // Narrow and dark: shoes stand on the floor.
    return vec2(smoothstep(0.12, 0.6, shadow.r), shadow.g);
}

float lightBelow(vec2 shadow) { return (1.0 - _ThrownStrength * shadow.g) * (1.0 - _ContactStrength * shadow.r); }
#endif
