// A plain copy, stretched to the size of the target.
#property texture _MainTex Black
#fullscreen Copy
void main() { result = texture(_MainTex, uv); }
