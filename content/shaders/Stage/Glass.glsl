// A screen through which the stage can be seen.
#include "Stage/Layers"
#include "Stage/Air"
#blend One OneMinusSourceAlpha
#zwrite Off
#cull Off
#queue 3000

#pass Surface
varying vec3 place;
varying vec2 on;
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    on = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
void main() { result = onScreen(layers(on), on); }
