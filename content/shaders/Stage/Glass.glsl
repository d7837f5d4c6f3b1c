// A screen through which the stage can be seen.
#include "Stage/Layers"
#include "Stage/Air"
#blend One OneMinusSourceAlpha
#zwrite Off
#cull Off
#queue 3000

#include "Stage/Standing"
void main() { result = onScreen(layers(on), on); }
