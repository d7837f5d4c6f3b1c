// One colour, whatever the light.
#property color _UnlitColor 000000
#cull Off
#queue 2050
#pass Surface
#vertex
void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
void main() { result = vec4(_UnlitColor.rgb, 0.0); }
