// Beams of lamps: strips that are turned to the viewer. "uv0.z" keeps the sprite straight on them, "uv1" is their light.
#property texture _MainTex Black
#property float _BeamStrength 0.5
#property float _SoftBoundaryThreshold 1
#property float _DstBlend 1          // 10: it veils what is behind it
#keywords SOFT_BOUNDARY
#cull Off
#queue 2910
#zwrite Off
#blend One [_DstBlend] Zero One
#pass Surface
varying vec3 place, light, at;
varying float cover;
#vertex
void main()
{
    place = position;
    at = uv0.xyz;
    cover = uv1.a;
    light = toLinear(uv1.rgb) * uv1.a * _BeamStrength * 2.0;
    gl_Position = _ViewProjection * vec4(position, 1.0);
}
#fragment
void main()
{
    // Along the beam the sprite is repeated. The jump back to its start would blur it there, and leave a line.
    vec2 on = vec2(at.x / at.z, at.y);
    float strength = textureGrad(_MainTex, vec2(on.x, fract(on.y)), dFdx(on), dFdy(on)).r;
    // Slow clouds of haze drift through the beams.
    vec3 p = place * 0.7 + vec3(0.25, -0.1, 0.0) * _Time;
    strength *= 0.84 + 0.16 * sin(p.x * 1.3 + sin(p.y * 1.7 + p.z)) * sin(p.y * 0.9 + 2.0 * sin(p.x * 0.6));
#ifdef SOFT_BOUNDARY
    // They end above the floor without an edge.
    strength *= clamp(place.y / _SoftBoundaryThreshold, 0.0, 1.0);
#endif
    result = vec4(light * strength, min(strength * cover, 1.0));
}
