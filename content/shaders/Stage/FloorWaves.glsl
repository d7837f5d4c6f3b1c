// On every beat a wave of the instructor's colour leaves the painted bend.
#property float _Beat 0
#property color _HisColor FFFFFF
#property float _LaneGlow 0
#cull Off

#pass Surface
varying vec2 place;
#vertex
void main()
{
    vec4 at = toWorld() * vec4(position, 1.0);
    place = at.xz;
    gl_Position = _ViewProjection * at;
}
#fragment
void main()
{
    // Beats since the last one, from how far the pulse has fallen.
    float since = min(1.0, -log(max(_Beat, 0.0001)) / 3.0), behind = mix(1.5, 5.6, since) - length(place);
    float wave = behind > 0.0 ? exp(-behind * 3.0) : exp(-behind * behind * 60.0);
    vec3 light = mix(_HisColor.rgb, vec3(1.0), 0.2) * _LaneGlow;
    result = vec4(light * wave * (1.0 - since) * (1.0 - since) * step(0.001, _Beat) * 0.3, 0.0);
}
