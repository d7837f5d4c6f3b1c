#property texture _MainTex Black
#property vector _BlurStep 0 0 0 0

// Alpha says how much stage there is, so that blurring never drags a performer in.
#fullscreen Take
uniform vec4 _MainTex_Size;
vec4 stage(vec2 offset)
{
    vec4 c = texture(_MainTex, uv + _MainTex_Size.zw * offset);
    float share = step(c.a, 0.02);
    return vec4(min(c.rgb, 4.0) * share, share);
}
void main() { result = (stage(vec2(-1.0)) + stage(vec2(1.0, -1.0)) + stage(vec2(-1.0, 1.0)) + stage(vec2(1.0))) * 0.25; }

#fullscreen Blur
#include "Stage/Blur"
void main() { result = blurred(_MainTex, uv, _BlurStep.xy); }
