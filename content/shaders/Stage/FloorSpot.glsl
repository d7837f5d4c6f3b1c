// Sprites of light on the floor, drawn from above like everything that plays on it.
#property texture _MainTex Black
#queue 2950
#include "Stage/LightSprites"
