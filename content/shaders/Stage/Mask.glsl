#property texture _MainTex Black

// The solid picture's alpha says where performers are.
#fullscreen Take
void main() { result = vec4(texture(_MainTex, uv).a); }
