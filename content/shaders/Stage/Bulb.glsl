// Small lamps that always face the viewer. Light runs through them in the order of their numbers, once in two beats.
#property float _Beats 0            // of the song
#property float _PlayStrength 0
#property color _ShowColor 7FC4FF
#property color _SecondColor BFE2FF
#cull Off
#queue 2921
#zwrite Off
#blend One One Zero One
#pass Surface
varying vec2 on;
varying vec3 light;
#vertex
void main()
{
    on = uv0.xy;
    float behind = fract(_Beats * 0.5 - uv1.y / 20.0);
    light = mix(_SecondColor.rgb, _ShowColor.rgb, behind) * (0.6 + 2.4 * exp(-5.0 * behind) * _PlayStrength);
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    gl_Position = _Projection * (place + vec4(on * uv1.x * 0.5, 0.0, 0.0));
}
#fragment
void main()
{
    float r = length(on), core = 1.0 - smoothstep(0.24, 0.36, r), halo = pow(max(0.0, 1.0 - r), 3.0);
    result = vec4(light * (core + 0.5 * halo), 0.0);
}
