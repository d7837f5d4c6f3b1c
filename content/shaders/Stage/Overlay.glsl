// Something that lies over the whole picture.
#property vector _FullScreenUvScale 1 1 0 0
#include "Stage/Layers"
#fullscreen Over
#blend One OneMinusSourceAlpha
void main() { result = layers((uv - 0.5) / _FullScreenUvScale.xy + 0.5); }
