// A light's colour is a mixture: the instructor's own, the show's, and the glow behind him.
#property color _HisColor FFFFFF
#property color _ShowColor 7FC4FF
#property color _AuraColor 000000

vec3 lightOf(vec3 shares) { return _HisColor.rgb * shares.r + _ShowColor.rgb * shares.g + _AuraColor.rgb * shares.b; }
