// Mixes the layers of a screen into a texture.
#include "Stage/Layers"
#fullscreen Mix
void main() { result = layers(uv); }
