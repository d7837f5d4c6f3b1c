vec4 blurred(sampler2D source, vec2 at, vec2 way)
{
    vec4 sum = texture(source, at) * 0.204;
    sum += (texture(source, at + way * 1.41) + texture(source, at - way * 1.41)) * 0.304;
    return sum + (texture(source, at + way * 3.29) + texture(source, at - way * 3.29)) * 0.094;
}
