// Everything of the interface: parts of one texture, tinted. All shapes lie in it as pictures, because software renderers, too, must draw this
// in no time.
#property picture _Texture White
#property picture _MaskTex White
#property matrix _MaskUVTransform
#keywords OPAQUE LIGHT MASKED
#property int _Behind 10        // OneMinusSourceAlpha; Zero for what hides all behind it, which then needn't be read
#blend One [_Behind]
#ztest Off
#zwrite Off
#cull Off

#pass Quads
// Not "noperspective": where a large turned picture covers a corner of the screen, software renderers then bend it.
varying vec2 place;
noperspective varying vec4 tint;

#vertex
void main()
{
    place = uv0.xy;
    tint = vec4(color.rgb * color.a, color.a);
    gl_Position = vec4(position.x * _TargetSize.z * 2.0 - 1.0, 1.0 - position.y * _TargetSize.w * 2.0, 0.0, 1.0);
}

#fragment
void main()
{
    vec4 filling = texture(_Texture, place);
#ifdef OPAQUE
    filling.a = 1.0;
#endif
#ifdef LIGHT
    filling.rgb = toScreen(filling.rgb);
#endif
#ifdef MASKED
    filling *= texture(_MaskTex, (_MaskUVTransform * vec4(place, 0.0, 1.0)).xy).r;
#endif
    result = filling * tint;
}
