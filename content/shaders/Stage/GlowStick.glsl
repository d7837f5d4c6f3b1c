// Glow sticks that all swing by one table, some a little later than others. Far away they are never thinner than some pixels, but darker.
#property vector[15] _Colors
#property color _MultiplyColor FFFFFF
#property vector[60] _PositionAnimation
#property matrix[60] _RotationAnimation
#property float _Brightness 1
#keywords _FRAME_DIFF_HALF
#property float _AnimationDataCount 60
#property float _AnimationIndex 0
#property float _FrameDiffRate 0
#property float _SpeedDiffRate 0
#property float _Pivot -0.8
#property vector _StickScale 0.03 0.15 0 0
#property float _DepthToScreenHeight 1
#property float _MinWidthInPixels 0.5
#property float _ColorDepthFactor 1
#property float _ColorDepthFactorFrom 0
#property float _ColorDepthFactorRange 100
#property vector _CrowdMood 0 0 0.5 0
#cull Off
// Drawn with the people who hold them.
#queue 2493
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
flat varying vec3 light;
#vertex
void main()
{
    float own = uv0.w, count = _AnimationDataCount, index = _AnimationIndex * (1.0 - _SpeedDiffRate * own) - _FrameDiffRate * own * count;
#ifdef _FRAME_DIFF_HALF
    index += step(0.5, fract(own * 7.3)) * count * 0.5;
#endif
    int now = wrapped(index, count);
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz;
    float far = distance(place, _CameraPosition), pixel = far * _DepthToScreenHeight * _TargetSize.w, width = max(_StickScale.x, _MinWidthInPixels * pixel);
    on = uv0.xy;
    // It is round: wherever it leans, it is as wide.
    vec3 along = (_RotationAnimation[now] * vec4(0.0, 1.0, 0.0, 0.0)).xyz;
    vec3 across = vec3(along.y, -along.x, 0.0) / max(length(along.xy), 0.001);
    vec3 swung = (across * uv0.x * width + along * (uv0.y - _Pivot) * _StickScale.y) * uv1.x + _PositionAnimation[now].xyz;
    vec3 up = vec3(0.0, 1.0, 0.0), aside = normalize(cross(up, place - _CameraPosition));
    gl_Position = _ViewProjection * vec4(place + mat3(aside, up, cross(aside, up)) * swung, 1.0);
    float dim = mix(1.0, _ColorDepthFactor, clamp((far - _ColorDepthFactorFrom) / _ColorDepthFactorRange, 0.0, 1.0)) * _StickScale.x / width;
    light = _Colors[int(uv0.z + 0.5)].rgb * _MultiplyColor.rgb * uv1.y * _Brightness * dim * (1.0 - 0.8 * _CrowdMood.x) * (1.0 + 0.6 * _CrowdMood.y);
}
#fragment
void main()
{
    float d = length(vec2(on.x, max(0.0, abs(on.y) - 0.62) * 2.6));
    result = vec4(light * (1.0 - smoothstep(0.2, 1.0, d)) * 1.6, 0.0);
}
