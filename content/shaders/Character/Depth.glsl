// Moves a point nearer to the viewer in depth only: its place in the picture stays.
vec4 toClip(vec3 place, float nearer)
{
    vec4 clip = _ViewProjection * vec4(place, 1.0);
    vec4 moved = _ViewProjection * vec4(place + normalize(_CameraPosition - place) * nearer, 1.0);
    clip.z = moved.z / moved.w * clip.w;
    return clip;
}
