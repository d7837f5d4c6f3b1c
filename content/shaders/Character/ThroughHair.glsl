// Half transparent and only where his own hair was drawn, as long as the face is turned to the viewer.
#stencil [_StencilValue] Equal Keep
#blend SourceAlpha OneMinusSourceAlpha Zero One
#ifdef FRAGMENT
float throughHair(vec3 place, vec3 direction)
{
    return 0.5 * smoothstep(0.62, 0.85, dot(normalize(direction), normalize(_CameraPosition - place)));
}
#endif
