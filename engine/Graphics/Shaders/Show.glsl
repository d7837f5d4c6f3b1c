// Puts a finished picture into the window, which takes colours as seen on screen.
#property picture _MainTex Black

#fullscreen Colors
void main() { result = vec4(texture(_MainTex, uv).rgb, 1.0); }

#fullscreen Light
void main() { result = vec4(toScreen(texture(_MainTex, uv).rgb), 1.0); }
