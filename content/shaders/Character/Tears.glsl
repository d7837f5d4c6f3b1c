// Water on a face. The meshes of lids and face hold lines without width (see the mesh writer of the cast): here they get one. Water
// stands along the lower lids, and drops run down the cheeks. Sizes are centimetres.
#property float _Puddle_Opacity 1
#property float _Puddle_Size_X 0.94             // share of the lid that is wet
#property float _Puddle_Size_Y 0.62
#property float _Puddle_Offset_X 0
#property float _Puddle_Offset_Y -0.12
#property float _Puddle_Rotate 0.25             // more of it at the outer end
#property float _Puddle_Noise_X 0
#property float _Puddle_Noise_Y 0
#property float _Puddle_Noise_X_Speed 0.5
#property float _Puddle_Noise_Y_Speed 0.8
#property float _Puddle_Noise_Power 0.3
#property float _Puddle_Noise_Scale 7
#property float _Drop_Opacity 1
#property float _Drop_Slide 0                   // drops that have run down until now
#property float _Drop_Size_X 0.4
#property float _Drop_Size_Y 1.15
#property float _Drop_Offset_X 0
#property float _Drop_Offset_Y 0
#property float _Drop_Rotate 0
#property float _Drop_Noise_X 0
#property float _Drop_Noise_Y 0
#property float _Drop_Noise_Power 0.05          // its way isn't quite straight
#property float _Drop_Noise_Scale 1.1
#property float _Mirror_X 0                     // both eyes at once
#property float _Normal_Strange 1               // how round the lights make it look
#property float _Matcap_Bias 0                  // more light on it
#property float _CharaShaderMaxBrightness 1
#property float _CharaShaderTime 0
#queue 2030
#include "Character/Depth"
#include "Character/KeyLight"
#include "Character/Modes"
#cull Off
#zwrite Off
#blend SourceAlpha OneMinusSourceAlpha Zero One

#pass Surface
const float HALF_WIDTH = 0.6, WAY = 8.0;
varying vec2 on;            // a cheek: centimetres aside and down the way. A lid: along it, and from its edge up to the water's
varying float side;         // 1 his left
flat varying float kind;

float waver(vec2 at) { return sin(at.x * 2.3 + sin(at.y * 1.7)) * 0.6 + sin(at.x * 5.1 - at.y * 2.9) * 0.4; }
#vertex
void main()
{
    kind = uv1.w;
    side = position.x < 0.0 ? 1.0 : -1.0;
    vec3 moved = position;
    if (kind == 2.0)
    {
        on = vec2(uv1.z * HALF_WIDTH, uv0.x * WAY);
        vec2 noise = vec2(_Drop_Noise_X, _Drop_Noise_Y) + on.y * _Drop_Noise_Scale + side * 4.0;
        moved.x += (on.x - side * (_Drop_Offset_X + _Drop_Rotate * on.y + _Drop_Noise_Power * waver(noise))) * 0.01;
        moved.y -= _Drop_Offset_Y * 0.01;
    }
    else
    {
        float along = (uv0.x - 0.5 - _Puddle_Offset_X) / _Puddle_Size_X, full = max(0.0, 1.0 - 4.0 * along * along);
        vec2 noise = vec2(_Puddle_Noise_X, _Puddle_Noise_Y) + vec2(_Puddle_Noise_X_Speed, _Puddle_Noise_Y_Speed) * _CharaShaderTime;
        float height = sqrt(full) * (1.0 + _Puddle_Rotate * 2.0 * along) * (1.0 + _Puddle_Noise_Power * waver(noise + along * _Puddle_Noise_Scale));
        on = vec2(along, uv1.z * 0.5 + 0.5);
        moved.y += (_Puddle_Offset_Y + on.y * _Puddle_Size_Y * height * _Puddle_Opacity) * 0.01;
    }
    vec3 place = (toWorld() * vec4(moved, 1.0)).xyz;
    gl_Position = kind > 0.0 ? toClip(place, 0.004) : vec4(2.0, 2.0, 2.0, 1.0);
}
#fragment
// 1 inside, 0 outside, soft over a pixel.
float within(float distance) { return smoothstep(-0.5, 0.5, distance / max(fwidth(distance), 0.0001)); }
float spot(vec2 from, vec2 size) { return 1.0 - smoothstep(0.7, 1.1, length(from / size)); }

vec4 puddle()
{
    float edge = smoothstep(0.6, 0.95, on.y), shift = 0.02 * sin(_CharaShaderTime * 2.1 + side);
    float lights = max(spot(on - vec2(-0.16 * side + shift, 0.5), vec2(0.07, 0.3)), spot(on - vec2(0.2 - shift, 0.45), vec2(0.035, 0.24)));
    return vec4(mix(vec3(0.8, 0.9, 1.0), vec3(1.0), edge) + lights, max(0.4 + 0.5 * edge, lights) * _Puddle_Opacity);
}

vec4 drop()
{
    float count = _Drop_Slide + (_Mirror_X > 0.5 || side > 0.0 ? 0.0 : -0.45), run = fract(count);
    if (count < 0.0) return vec4(0.0);
    // It gathers at the lid, comes loose, and slows down on its way.
    float grown = smoothstep(0.0, 0.2, run), way = smoothstep(0.12, 1.0, run), gone = 1.0 - smoothstep(0.85, 1.0, run);
    float radius = _Drop_Size_X * grown, tail = _Drop_Size_Y * (0.5 + way * (1.0 - way) * 3.0);
    vec2 from = vec2(on.x, way * (WAY - 0.8) + 0.15 - on.y);
    float width = from.y < 0.0 ? sqrt(max(0.0, radius * radius - from.y * from.y)) : radius * pow(max(0.0, 1.0 - from.y / tail), 0.8);
    float inside = width > 0.02 ? within(width - abs(from.x)) : 0.0, rim = smoothstep(0.4, 0.9, max(abs(from.x) / max(width, 0.001), -from.y / max(radius, 0.001)));
    vec2 round = from / max(radius, 0.01) * _Normal_Strange;
    float lights = max(spot(round - vec2(-0.3, 0.35), vec2(0.3, 0.55)), 0.7 * spot(round - vec2(0.3, -0.45), vec2(0.28, 0.18)));
    // What it wetted still shines a little.
    float trail = from.y > 0.0 && on.y > 0.0 ? within(radius * 0.5 - abs(from.x)) * 0.25 * exp(-from.y * 0.3) : 0.0;
    vec3 color = mix(vec3(0.9, 0.95, 1.0), vec3(0.16, 0.27, 0.6), rim) + lights + _Matcap_Bias;
    return vec4(mix(vec3(1.0), color, inside), max(inside * max(0.5 + 0.4 * rim, lights), trail) * gone * _Drop_Opacity);
}

void main()
{
    vec4 water = kind == 2.0 ? drop() : puddle();
    result = inMode(vec4(min(water.rgb * keyLight(), _CharaShaderMaxBrightness), water.a), vec3(1.0), 0.0);
}
