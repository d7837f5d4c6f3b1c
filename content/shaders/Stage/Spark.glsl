// Soft glows that always face the viewer.
#property float _SparkStrength 1
#property color _AuraColor 000000
#cull Off
#queue 2920
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
varying vec3 light;
#vertex
void main()
{
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz, right = normalize(cross(vec3(0.0, 1.0, 0.0), place - _CameraPosition));
    on = uv0.xy;
    light = _AuraColor.rgb * uv1.x * _SparkStrength;
    gl_Position = _ViewProjection * vec4(place + right * uv0.x * uv0.z + vec3(0.0, uv0.y * uv0.w, 0.0), 1.0);
}
#fragment
void main() { result = vec4(light * pow(max(0.0, 1.0 - length(on)), 3.0), 0.0); }
