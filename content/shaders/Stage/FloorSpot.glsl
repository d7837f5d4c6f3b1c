// Sprites of light on the floor, drawn from above like everything that plays on it.
#property texture _MainTex Black
#cull Off
#queue 2950
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 at;
varying vec3 light;
#vertex
void main()
{
    at = uv0.xy;
    light = toLinear(uv1.rgb) * uv1.a;
    gl_Position = _ViewProjection * vec4(position, 1.0);
}
#fragment
void main() { result = vec4(light * texture(_MainTex, at).r, 0.0); }
