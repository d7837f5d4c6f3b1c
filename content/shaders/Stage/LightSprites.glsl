// Pictures of light. Their mesh says where each lies in the world and which colour it has.
#cull Off
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
varying vec3 light;
#vertex
void main()
{
    on = uv0.xy;
    light = toLinear(uv1.rgb) * uv1.a;
    gl_Position = _ViewProjection * vec4(position, 1.0);
}
#fragment
void main() { result = vec4(light * texture(_MainTex, on).r, 0.0); }
