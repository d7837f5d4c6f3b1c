// Dust that glitters where the beam of a lamp goes through it.
#property vector _BeamBottomPosition 0 0 0 0
#property vector _BeamForward 0 1 0 0
#property float _BeamDistance 1
#property float _BeamBottomScale 0.1            // how far from its axis the beam reaches, at the lamp and at its end
#property float _BeamTopScale 1
#property float _BeamDistanceSoftness 0.1
#property float _BeamEdgeSoftness 0.1
#property color _BeamColor 000000
#property float _BeamStrength 0.5
#cull Off
#queue 2915
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
flat varying vec3 light;
#vertex
void main()
{
    // "uv1" are its own numbers: each drifts and twinkles in its own way.
    vec3 place = (toWorld() * vec4(position, 1.0)).xyz + 0.35 * sin(_Time * vec3(0.31, 0.23, 0.27) * (0.6 + uv1.xyz) + 6.28 * uv1.yzx);
    vec3 way = place - _BeamBottomPosition.xyz;
    float along = dot(way, _BeamForward.xyz), share = along / _BeamDistance;
    float aside = length(way - along * _BeamForward.xyz) / mix(_BeamBottomScale, _BeamTopScale, share);
    float inside = (1.0 - smoothstep(1.0 - _BeamEdgeSoftness, 1.0, aside)) * smoothstep(0.0, _BeamDistanceSoftness, share) * (1.0 - smoothstep(1.0 - _BeamDistanceSoftness, 1.0, share));
    float glint = pow(0.5 + 0.5 * sin(_Time * (2.0 + 3.0 * uv1.x) + 6.28 * uv1.y), 3.0);
    light = mix(_BeamColor.rgb, vec3(_BeamColor.a), 0.4) * inside * (0.1 + glint) * _BeamStrength * 10.0;
    on = uv0.xy;
    // What is in the dark costs nothing.
    float size = inside > 0.0 ? 0.02 + 0.045 * uv1.z : 0.0;
    vec3 right = normalize(cross(vec3(0.0, 1.0, 0.0), place - _CameraPosition));
    gl_Position = _ViewProjection * vec4(place + (right * on.x + vec3(0.0, on.y, 0.0)) * size, 1.0);
}
#fragment
void main()
{
    float soft = max(0.0, 1.0 - length(on));
    result = vec4(light * soft * soft, 0.0);
}
