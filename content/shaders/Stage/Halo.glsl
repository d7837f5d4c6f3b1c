// Soft light behind a performer's head in a picture of his own.
#property vector _Distortion 1 1 0.5 0.5    // how narrow it is, and its middle
#property vector _Color 1 1 1 1             // multiplied by its alpha
#cull Off
#zwrite Off

#pass Surface
varying vec2 on;
#vertex
void main()
{
    on = (uv0.xy - _Distortion.zw) * _Distortion.xy * 2.0;
    gl_Position = vec4(position, 1.0);
}
#fragment
void main() { result = _Color * exp(-2.5 * dot(on, on)); }
