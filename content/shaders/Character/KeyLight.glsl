#property color _DirectionalLightColor1 FFFFFF
#property float _KeyLightInfluence 1                    // how much of the light's colour counts

#ifdef FRAGMENT
vec3 keyLight() { return mix(vec3(1.0), _DirectionalLightColor1.rgb, _KeyLightInfluence); }
#endif
