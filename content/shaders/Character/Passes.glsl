// How much further away than its surface a material draws its ink: on what lies closer behind it, none is seen.
#ifndef OUTLINE_BEHIND
#define OUTLINE_BEHIND 0.0      // metres
#endif
#pass Surface
varying vec3 place, direction;
varying vec2 picture;
varying vec3 detail;
varying float foreshortening;   // 1 where a limb points at the viewer, and in the armpit, whose folds are no edges
flat varying float paintNumber;
#ifdef SEQUINS
varying vec3 rest;
#endif
#vertex
void main()
{
#ifdef SEQUINS
    rest = position;
#endif
    mat4 way = toWorld();
    place = (way * vec4(position, 1.0)).xyz;
    direction = mat3(way) * normal;
#ifdef FACE
    if (_NormalSphereShare > 0.0) direction = mat3(way) * normalize(mix(normal, normalize(position - _NormalSphereCenter.xyz), _NormalSphereShare));
#endif
    // In the mesh, arms lead outwards from the body; everything else stands upright.
    vec3 limb = mix(vec3(0.0, -1.0, 0.0), vec3(0.72 * sign(position.x), -0.694, 0.0), smoothstep(0.15, 0.22, abs(position.x)));
    float towardsViewer = abs(dot(normalize(mat3(way) * limb), normalize(_CameraPosition - place)));
    foreshortening = mix(1.0, towardsViewer, smoothstep(0.08, 0.15, distance(vec2(abs(position.x), position.y), vec2(0.17, 1.29))));
    picture = uv0.xy;
    detail = uv1.yzw;
    paintNumber = uv1.x;
    gl_Position = toClip(place, uv0.z);
#ifdef FACE
    if (_Cutoff > 1.0) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
#endif
}
#fragment
void main()
{
    Point p;
    p.place = place;
    p.toViewer = normalize(_CameraPosition - place);
    p.normal = normalize(gl_FrontFacing ? direction : -direction);
    p.picture = picture;
    p.detail = detail;
    p.paint = paintNumber;
#ifdef SEQUINS
    p.rest = rest;
#endif
    p.toon = clamp((_ToonDistanceScale / distance(_CameraPosition, place) - _ToonDistanceEnd) / (_ToonDistanceStart - _ToonDistanceEnd), 0.0, 1.0);
    p.lit = paintRow(p.paint, 0);
    p.shade = paintRow(p.paint, 1);
    // Ink has one colour.
    bool isInk = p.lit == p.shade, isShaded = !isInk && _ForceConstant == 0;
    float thrown = isInk ? 0.0 : shadow();
    if (!isInk) paint(p);
    vec3 color = p.lit;
    if (isShaded)
    {
        float facing = dot(p.normal, normalize(_DirectionalLightDir1.xyz)), towards = max(0.0, dot(p.normal, p.toViewer));
        float lit = above(TONES, mix(0.4, 0.02, p.toon), facing) * (1.0 - thrown);
        color = finish(p, mix(p.shade * _CharaShadowColor.rgb, p.lit, lit), lit, towards);
    }
    color *= keyLight();
    if (isShaded) color += p.lit * sceneLights(p.place, p.normal);
    if (isShaded)
    {
        // In folds the smooth normal may turn away from the viewer, who sees no end of a rounding there.
        float facingViewer = dot(p.normal, p.toViewer), away = max(0.0, facingViewer);
        float edge = above(0.78, 0.04, 1.0 - away + _RimLightOverflow) * smoothstep(-0.05, 0.04, facingViewer);
        // Nor does a limb that points at him: all of it would be rim.
        edge *= 1.0 - smoothstep(0.45, 0.75, foreshortening);
        // How far it is to the end of the rounding, from how fast it turns away: flat things have no wide rims.
        float pixel = distance(_CameraPosition, p.place) * 2.0 / (_Projection[1][1] * _TargetSize.y);
        edge *= 1.0 - smoothstep(0.004, 0.016, away / (2.0 * length(vec2(dFdx(away), dFdy(away))) + 0.0001) * pixel);
        float side = smoothstep(0.15, 0.45, dot(p.normal, normalize(_RimLightDir.xyz)));
        // Weaker on dark cloth, which would look like plastic.
        color += _RimLightColor.rgb * edge * max(side, _BackRimLight) * RIM * p.toon * (0.55 + 0.45 * sqrt(dot(p.lit, vec3(0.21, 0.72, 0.07))));
    }
    float height = place.y - _BaseHeight;
    float band = _AdditiveColorData.y == 0.0 ? 1.0 : smoothstep(0.0, 1.0, (height - _AdditiveColorData.x) / _AdditiveColorData.y);
    color += _AdditiveColor.rgb * band;
    color *= mix(1.0, mix(0.74, 1.0, smoothstep(0.0, 0.9, height)), _HeightGradation);
    // Strong light must not bleach skin: what is too bright becomes darker as a whole and keeps its colour.
    color *= _CharaShaderMaxBrightness / max(max(color.r, color.g), max(color.b, _CharaShaderMaxBrightness));
    // Alpha marks the character: glow and grading of the stage leave him alone.
    result = inMode(vec4(color, 1.0), _CharaShadowColor.rgb, thrown);
}

// The inside of a slightly larger copy: ink along the edges, and where one looks into a sleeve or under a fringe, its own shade.
#pass Outline
#cull Front
#stencil 0 Off
flat varying float paintNumber;
varying float away;
#vertex
void main()
{
    mat4 way = toWorld();
    vec3 place = (way * vec4(position, 1.0)).xyz, outwards = normalize(mat3(way) * uv2.xyz);
    float pixel = distance(_CameraPosition, place) * 2.0 / (_Projection[1][1] * _TargetSize.y);
    float width = min(_OutlineThickness * pixel, _OutlineScaleMax * 0.001) * uv2.w;
    away = dot(outwards, normalize(place - _CameraPosition));
    place += outwards * width;
    paintNumber = uv1.x;
    gl_Position = width > 0.0 && _ForceNoOutline == 0 ? toClip(place, uv0.z + _GlobalOutlineDepthBias - OUTLINE_BEHIND) : vec4(2.0, 2.0, 2.0, 1.0);
}
#fragment
void main()
{
    vec3 shade = paintRow(paintNumber, 1) * _CharaShadowColor.rgb * 0.6;
    vec3 color = mix(paintRow(paintNumber, 2), shade, smoothstep(0.45, 0.65, away));
    if (_OutlinePatternSize > 0.0) color = mix(color, shade, 0.5 + 0.5 * sin(6.2832 * (gl_FragCoord.x + gl_FragCoord.y) / _OutlinePatternSize));
    result = _RenderOutlineAsSolidColor != 0 ? _OverrideColor : vec4(color * keyLight(), 1.0);
}
