// What grading does to every colour, as a table: 32 slices of blue side by side, light by its logarithm.
#property vector _Lut2D_Params 32 0.00048828125 0.015625 1.0322581
#property vector _ColorBalance 1 1 1 0
#property vector _ColorFilter 1 1 1 1
#property vector _HueSatCon 0 1 1 0
#property vector _ChannelMixerRed 1 0 0 0
#property vector _ChannelMixerGreen 0 1 0 0
#property vector _ChannelMixerBlue 0 0 1 0
#property vector _Lift 0 0 0 0
#property vector _InvGamma 1 1 1 0
#property vector _Gain 1 1 1 0
#property vector _CustomToneCurve 1 0 1 0
#property vector _ToeSegmentA
#property vector _ToeSegmentB
#property vector _MidSegmentA
#property vector _MidSegmentB
#property vector _ShoSegmentA
#property vector _ShoSegmentB
#keywords TONEMAPPING_NEUTRAL TONEMAPPING_CUSTOM

#fullscreen LutGenHDR2D
float luminance(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }

vec3 balanced(vec3 c)
{
    const mat3 toWaves = mat3(0.390405, 0.0708416, 0.0231082, 0.549941, 0.963172, 0.128021, 0.00892632, 0.00135775, 0.936245);
    return inverse(toWaves) * (toWaves * c * _ColorBalance.xyz);
}

// Hue turns about the grey axis.
vec3 turned(vec3 c, float angle)
{
    const vec3 grey = vec3(0.57735027);
    return c * cos(angle) + cross(grey, c) * sin(angle) + grey * dot(grey, c) * (1.0 - cos(angle));
}

float segment(float x, vec4 a, vec4 b)
{
    float from = (x - a.x) * a.z;
    return (from > 0.0 ? exp(b.x + b.y * log(from)) : 0.0) * a.w + a.y;
}

float onCurve(float light)
{
    float x = light * _CustomToneCurve.x;
    if (x < _CustomToneCurve.y) return segment(x, _ToeSegmentA, _ToeSegmentB);
    return x < _CustomToneCurve.z ? segment(x, _MidSegmentA, _MidSegmentB) : segment(x, _ShoSegmentA, _ShoSegmentB);
}

// Straight up to one half, then bending towards 1.
vec3 neutral(vec3 c) { return min(c, 0.5) + 0.5 * (1.0 - exp(-max(c - 0.5, 0.0) / 0.5)); }

void main()
{
    vec2 at = uv - _Lut2D_Params.yz;
    float slice = floor(at.x * _Lut2D_Params.x + 0.0001);
    vec3 place = vec3(at.x * _Lut2D_Params.x - slice, at.y, slice / _Lut2D_Params.x) * _Lut2D_Params.w;
    vec3 c = (exp2((place - 0.386036) / 0.0735) - 0.047996) / 5.555556;

    c = balanced(c);
    // Contrast works on stops around middle grey.
    c = exp2((log2(max(c, 0.0) + 1e-6) - log2(0.18)) * _HueSatCon.z) * 0.18;
    c *= _ColorFilter.rgb;
    c = vec3(dot(c, _ChannelMixerRed.rgb), dot(c, _ChannelMixerGreen.rgb), dot(c, _ChannelMixerBlue.rgb));
    c = c * _Gain.rgb + _Lift.rgb;
    c = sign(c) * pow(abs(c), _InvGamma.rgb);
    c = max(turned(c, _HueSatCon.x * 6.2831853), 0.0);
    c = max(mix(vec3(luminance(c)), c, _HueSatCon.y), 0.0);
#ifdef TONEMAPPING_NEUTRAL
    c = neutral(c);
#endif
#ifdef TONEMAPPING_CUSTOM
    c = vec3(onCurve(c.r), onCurve(c.g), onCurve(c.b));
#endif
    result = vec4(c, 1.0);
}
