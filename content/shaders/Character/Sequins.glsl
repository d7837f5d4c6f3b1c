// Cloth covered with sequins, and a clear pocket on the chest in which eight larger ones tumble. Row 4 of the palette is their colour.
#property vector _Spangle0_position
#property float _Spangle0_size 1
#property vector _Spangle1_position
#property float _Spangle1_size 1
#property vector _Spangle2_position
#property float _Spangle2_size 1
#property vector _Spangle3_position
#property float _Spangle3_size 1
#property vector _Spangle4_position
#property float _Spangle4_size 1
#property vector _Spangle5_position
#property float _Spangle5_size 1
#property vector _Spangle6_position
#property float _Spangle6_size 1
#property vector _Spangle7_position
#property float _Spangle7_size 1
#keywords SEQUINS

#ifdef FRAGMENT
#ifdef SEQUINS
const float SEQUIN = 0.011, POCKET = 0.09, DRAWN = 0.1;
const vec3 GOLD = vec3(1.0, 0.6, 0.14);

vec3 anyWay(vec3 cell)
{
    vec3 p = fract(cell * vec3(0.1031, 0.1030, 0.0973));
    p += dot(p, p.yxz + 33.33);
    return fract((p.xxy + p.yxx) * p.zyx) * 2.0 - 1.0;
}

// Light that something flat throws towards the viewer.
vec3 glint(Point p, vec3 normal, vec3 light, vec3 color, float sharp)
{
    return color * pow(max(0.0, dot(normal, normalize(p.toViewer + normalize(light)))), sharp);
}

vec3 lampsOn(Point p, vec3 normal)
{
    return glint(p, normal, _DirectionalLightDir1.xyz, keyLight() * 3.0, 90.0) + glint(p, normal, _RimLightDir.xyz, _RimLightColor.rgb * 6.0, 40.0)
        + 6.0 * sceneLights(p.place, normal);
}

// Each lies a little differently, so they flash one after another when he moves. From afar they seem larger instead of blurring.
vec3 sequinCloth(Point p, vec3 color, vec3 own)
{
    float pixel = length(fwidth(p.rest)), size = SEQUIN * exp2(ceil(max(0.0, log2(pixel * 3.0 / SEQUIN))));
    vec3 at = p.rest / size, cell = floor(at), way = anyWay(cell), normal = normalize(p.normal + 0.42 * way);
    float disc = 1.0 - smoothstep(0.42, 0.56, length(at - cell - 0.5 - 0.08 * way));
    vec3 lamps = lampsOn(p, normal), shine = mix(color, own * (0.55 + 0.3 * way.x), 0.6) + own * lamps + max(lamps - 1.2, 0.0);
    return mix(color * 0.8, shine, disc);
}

// A flat disc with a hole, of which one half catches the light.
void tumble(inout vec3 color, Point p, vec2 on, vec4 mapped, float size, vec3 own, float number)
{
    float radius = DRAWN * 0.5 / size;
    vec2 from = (on - (mapped.xy - 0.5 + size * 0.5) * 2.0 * radius * vec2(1.0, -1.0)) / radius;
    float away = length(from), soft = max(fwidth(away), 0.02), turn = number * 2.4 + mapped.x * 9.0 + mapped.y * 7.0;
    vec3 normal = normalize(p.normal + 0.35 * vec3(sin(turn), cos(turn), 0.0)), lamps = lampsOn(p, normal);
    float facing = smoothstep(-0.06, 0.06, dot(from, vec2(cos(turn), sin(turn)))), border = smoothstep(0.76, 0.8, away);
    vec3 shine = own * (0.5 + 0.4 * facing + 0.25 * border) + own * lamps * (0.4 + facing) + max(lamps - 1.2, 0.0);
    color = mix(color, shine, (1.0 - smoothstep(1.0 - soft, 1.0 + soft, away)) * smoothstep(0.12, 0.12 + soft, away));
}

vec3 sequins(Point p, vec3 color)
{
    vec3 own = paintRow(p.paint, 4);
    if (own == vec3(0.0)) return color;
    vec2 on = (vec2(0.5, 0.0) + p.picture * vec2(-1.0, 1.0) - vec2(0.0, 0.62)) * 0.2 / POCKET;
    float edge = length(max(abs(on) - 0.36, 0.0)) - 0.2, soft = max(fwidth(edge), 0.01);
    if (edge > soft) return sequinCloth(p, color, own);
    vec3 seam = mix(own, vec3(1.0), 0.5);
    color = color * 0.6 + 0.03;
    tumble(color, p, on, _Spangle0_position, _Spangle0_size, own, 0.0);
    tumble(color, p, on, _Spangle1_position, _Spangle1_size, GOLD, 1.0);
    tumble(color, p, on, _Spangle2_position, _Spangle2_size, vec3(0.8), 2.0);
    tumble(color, p, on, _Spangle3_position, _Spangle3_size, own, 3.0);
    tumble(color, p, on, _Spangle4_position, _Spangle4_size, GOLD, 4.0);
    tumble(color, p, on, _Spangle5_position, _Spangle5_size, own, 5.0);
    tumble(color, p, on, _Spangle6_position, _Spangle6_size, GOLD, 6.0);
    tumble(color, p, on, _Spangle7_position, _Spangle7_size, vec3(0.8), 7.0);
    // The clear foil mirrors a stripe of the sky.
    color += 0.14 * smoothstep(0.06, 0.0, abs(on.x + on.y * 0.4 + 0.28));
    return mix(color, seam, smoothstep(-0.06 - soft, -0.06 + soft, edge));
}
#else
vec3 sequins(Point p, vec3 color) { return color; }
#endif
#endif
