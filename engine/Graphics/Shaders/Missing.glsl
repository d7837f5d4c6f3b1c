// Stands in for shaders that don't exist or don't compile: nobody can overlook it.
#pass Surface
#cull Off
#vertex
void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
void main() { result = vec4(1.0, 0.0, 1.0, 1.0); }

#fullscreen Picture
void main() { result = vec4(1.0, 0.0, 1.0, 1.0); }
