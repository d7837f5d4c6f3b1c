// What a spot light sees of the performers.
#cull Off
#pass Taken
#vertex
void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
void main() { result = vec4(1.0); }
