// Things that throw a shadow, moved away from the light. How much they write says on whom it may fall.
#property int _CastOffsetShadow 50
#property vector _OffsetShadowCoordinates 0.015 0.01 0 0    // metres across and down for an offset of 1
#property vector _GlobalShadowOffset -1 1 0 0
#cull Off
#pass Caster
#vertex
void main()
{
    vec4 place = _View * toWorld() * vec4(position, 1.0);
    place.xy -= _GlobalShadowOffset.xy * _OffsetShadowCoordinates.xy;
    gl_Position = _Projection * place;
}
#fragment
void main() { result = vec4(float(_CastOffsetShadow) / 100.0, 0.0, 0.0, 1.0); }
