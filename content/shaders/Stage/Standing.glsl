// Whatever stands on the stage and shows a picture.
#pass Surface
varying vec3 place;     // in the world
varying vec2 on;        // the picture
#vertex
void main()
{
    place = (toWorld() * vec4(position, 1.0)).xyz;
    on = uv0.xy;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#fragment
