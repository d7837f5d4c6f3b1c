// Dots and the lines between them, as light.
#property texture _MainTex White
#queue 2920
#include "Stage/LightSprites"
