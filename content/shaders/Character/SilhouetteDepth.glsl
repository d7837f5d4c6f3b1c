// How far away something is, in hundreds of metres.
varying float depth;
varying vec2 picture;
#vertex
void main()
{
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    depth = -place.z * 0.01;
    picture = uv0.xy;
    gl_Position = _Projection * place;
}
