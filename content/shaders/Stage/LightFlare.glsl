// Flares lie just before the viewer, but are as far away as their source: whatever stands before that hides them.
#property texture _MainTex Black
#property matrix[64] _SourceLocalToWorld
#property vector[64] _Data          // metres towards the viewer, how far past the edge it counts, 0 if nothing hides it
#cull Off
#queue 2930
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 at;
varying vec3 light;
#vertex
void main()
{
    int number = int(uv0.z + 0.5);
    at = uv0.xy;
    light = toLinear(uv1.rgb) * uv1.a;
    gl_Position = _ViewProjection * vec4(position, 1.0);
    vec3 source = _SourceLocalToWorld[number][3].xyz;
    vec4 behind = _ViewProjection * vec4(source + normalize(_CameraPosition - source) * _Data[number].x, 1.0);
    if (_Data[number].z > 0.0) gl_Position.z = behind.z / behind.w * gl_Position.w;
}
#fragment
void main() { result = vec4(light * texture(_MainTex, at).r, 0.0); }
