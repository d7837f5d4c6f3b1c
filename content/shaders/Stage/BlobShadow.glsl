// Soft shadows that lie on the floor; the vertices bring their colour.
#property texture _MainTex White
#cull Off
#queue 2310
#zwrite Off
#blend SourceAlpha OneMinusSourceAlpha Zero One
#pass Surface
varying vec2 uv;
varying vec4 shade;
#vertex
void main() { uv = uv0.xy; shade = uv1; gl_Position = _ViewProjection * vec4(position, 1.0); }
#fragment
void main() { result = shade * texture(_MainTex, uv); }
