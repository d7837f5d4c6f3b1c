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
float glint(Point p, vec3 normal, vec3 light)
{
    float towards = max(0.0, dot(normal, normalize(p.toViewer + normalize(light))));
    // To the power of 32, for less than pow() costs.
    towards *= towards;
    towards *= towards;
    towards *= towards;
    towards *= towards;
    return towards * towards;
}

vec3 lampsOn(Point p, vec3 normal)
{
    float key = glint(p, normal, _DirectionalLightDir1.xyz);
    return keyLight() * (3.0 * key * key * key) + _RimLightColor.rgb * (6.0 * glint(p, normal, _RimLightDir.xyz))
        + 6.0 * sceneLights(p.place, normal);
}

// Picks the topmost of the loose ones, each a flat disc with a hole.
// seen: from its middle, how it is turned, and 1 when there is one at all.
void tumble(inout vec4 seen, inout vec3 color, vec2 on, vec4 mapped, float size, vec3 own, float number)
{
    vec2 from = on * size / (DRAWN * 0.5) - (mapped.xy - 0.5 + size * 0.5) * vec2(2.0, -2.0);
    float away = dot(from, from);
    bool isHere = away < 1.0 && away > 0.0144;
    seen = isHere ? vec4(from, number * 2.4 + mapped.x * 9.0 + mapped.y * 7.0, 1.0) : seen;
    color = isHere ? own : color;
}

// Where the processor draws, every point goes through all of this: lamps are looked for once, on whatever lies on top there.
vec3 sequins(Point p, vec3 color)
{
    vec3 own = paintRow(p.paint, 4);
    vec2 on = (vec2(0.5, 0.0) + p.picture * vec2(-1.0, 1.0) - vec2(0.0, 0.62)) * 0.2 / POCKET;
    float edge = length(max(abs(on) - 0.36, 0.0)) - 0.2, soft = max(fwidth(edge), 0.01);
    bool isPocket = edge <= soft;

    // On the cloth each lies a little differently, so they flash one after another when he moves. From afar they seem larger instead of blurring.
    float small = length(fwidth(p.rest)) * 3.0 / SEQUIN, grid = SEQUIN * (small <= 1.0 ? 1.0 : small <= 2.0 ? 2.0 : small <= 4.0 ? 4.0 : 8.0);
    vec3 at = p.rest / grid, cell = floor(at), way = anyWay(cell), disc = own, lean = 0.42 * way, shine = mix(color, own * (0.55 + 0.3 * way.x), 0.6);
    float cover = 1.0 - smoothstep(0.42, 0.56, length(at - cell - 0.5 - 0.08 * way)), gloss = 1.0;
    vec3 ground = color * 0.8;

    // In the pocket one half of each catches the light.
    if (isPocket)
    {
        vec4 seen = vec4(0.0);
        tumble(seen, disc, on, _Spangle0_position, _Spangle0_size, own, 0.0);
        tumble(seen, disc, on, _Spangle1_position, _Spangle1_size, GOLD, 1.0);
        tumble(seen, disc, on, _Spangle2_position, _Spangle2_size, vec3(0.8), 2.0);
        tumble(seen, disc, on, _Spangle3_position, _Spangle3_size, own, 3.0);
        tumble(seen, disc, on, _Spangle4_position, _Spangle4_size, GOLD, 4.0);
        tumble(seen, disc, on, _Spangle5_position, _Spangle5_size, own, 5.0);
        tumble(seen, disc, on, _Spangle6_position, _Spangle6_size, GOLD, 6.0);
        tumble(seen, disc, on, _Spangle7_position, _Spangle7_size, vec3(0.8), 7.0);
        vec2 turn = vec2(cos(seen.z), sin(seen.z));
        float away = length(seen.xy), facing = smoothstep(-0.06, 0.06, dot(seen.xy, turn)), border = smoothstep(0.76, 0.8, away);
        lean = 0.35 * vec3(turn.yx, 0.0);
        shine = disc * (0.5 + 0.4 * facing + 0.25 * border);
        gloss = 0.4 + facing;
        cover = seen.w * (1.0 - smoothstep(0.94, 1.0, away)) * smoothstep(0.12, 0.18, away);
        ground = color * 0.6 + 0.03;
    }
    vec3 lamps = lampsOn(p, normalize(p.normal + lean));
    vec3 shown = mix(ground, shine + disc * lamps * gloss + max(lamps - 1.2, 0.0), cover);
    // The clear foil mirrors a stripe of the sky.
    if (isPocket) shown = mix(shown + 0.14 * (1.0 - smoothstep(0.0, 0.06, abs(on.x + on.y * 0.4 + 0.28))), mix(own, vec3(1.0), 0.5), smoothstep(-0.06 - soft, -0.06 + soft, edge));
    return own == vec3(0.0) ? color : shown;
}
#else
vec3 sequins(Point p, vec3 color) { return color; }
#endif
#endif
