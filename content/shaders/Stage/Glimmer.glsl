// Small lights that flicker by a table, each from a place of its own in it.
#property texture _MainTex White
#property vector[10] _Colors
#property vector[30] _BrightnessAnimation
#property float _AnimationDataCount 30
#property float _AnimationIndex 0
#property vector _Size 0.1 0.1 0 0
#cull Off
#queue 2920
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
flat varying vec3 light;
#vertex
void main()
{
    int now = wrapped(_AnimationIndex + uv0.w * _AnimationDataCount, _AnimationDataCount);
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz, aside = normalize(cross(vec3(0.0, 1.0, 0.0), place - _CameraPosition));
    on = uv0.xy * 0.5 + 0.5;
    light = _Colors[int(uv0.z + 0.5)].rgb * _BrightnessAnimation[now].x;
    gl_Position = _ViewProjection * vec4(place + aside * uv0.x * _Size.x + vec3(0.0, uv0.y * _Size.y, 0.0), 1.0);
}
#fragment
void main()
{
    float soft = max(0.0, 1.0 - length(on * 2.0 - 1.0));
    result = vec4(light * texture(_MainTex, on).rgb * soft * soft * 3.0, 0.0);
}
