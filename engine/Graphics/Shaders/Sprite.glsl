// A picture in the world that needs no light.
#property texture _MainTex White
#property color _Color FFFFFF
#tag RenderType Transparent
#queue 3000
#blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
#zwrite Off
#cull Off

#pass Surface
varying vec2 uv;
#vertex
void main() { uv = uv0.xy; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
#fragment
void main() { result = _Color * texture(_MainTex, uv); }
