// Directions round a light and distances from it, as halves of the picture's height.
#property vector _ToScreenSpace 0.5625 1 0 0
#property vector _CenterPos 0.5 0.5 0 0
#property float _AngleMin 0
#property float _AngleMax 6.2831853
#property float _MaxScreenRadius 4

// Near the light distances lie closer together.
float radiusOf(float row) { return row * row * _MaxScreenRadius; }

vec2 screenAt(float column, float radius)
{
    float angle = mix(_AngleMin, _AngleMax, column);
    return _CenterPos.xy + vec2(cos(angle), sin(angle)) * radius * _ToScreenSpace.xy * 0.5;
}
