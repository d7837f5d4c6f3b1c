/*
 * Lights a scene after it has been drawn. A first camera draws the solids into pictures of dim
 * colour, normal with distance, diffuse colour, and gloss with roughness. A second camera, in the
 * same place, covers the screen with the picture of the Ground material and adds each lamp on top.
 * The Lamp shader finds the lit point again from the stored distance, so the solids needn't be
 * drawn for each lamp. Build places everything, and AddLamp gives each lamp its own path.
 */
namespace Gallery;

/// <summary>
/// Balls and boxes are drawn once, into four pictures; then forty small lamps light what the pictures hold. Each costs only the pixels that it
/// reaches.
/// </summary>
public sealed class ManyLamps : Exhibit
{
    public override string About => "Forty small lamps drift over balls and boxes that were drawn only once.";

    const int Lamps = 40;
    static readonly string[] Colors = ["FF5A6A", "FFC040", "50E0A0", "40C0FF", "A070FF", "FF70C8"];

    /// <summary>
    /// The first output is only a faint base light, from 0.01 of the colour on faces that look down
    /// to 0.09 on those that look up. The distance is measured straight from the camera and stored
    /// as a share of the view range; the lamps rely on both.
    /// </summary>
    static readonly Shader Solid = new("Deferred solid", """
        #property color _Color FFFFFF
        #property float _Roughness 0.5
        #pass Surface
        varying vec3 place, direction;
        #vertex
        void main()
        {
            place = (toWorld() * vec4(position, 1.0)).xyz;
            direction = mat3(toWorld()) * normal;
            gl_Position = _ViewProjection * vec4(place, 1.0);
        }
        #fragment
        layout(location = 1) out vec4 normalDepth;
        layout(location = 2) out vec4 diffuse;
        layout(location = 3) out vec4 colorRoughness;
        uniform float _InverseViewRange;
        void main()
        {
            vec3 n = normalize(direction);
            result = vec4(_Color.rgb * (0.05 + 0.04 * n.y), 1.0);
            normalDepth = vec4(n, distance(place, _CameraPosition) * _InverseViewRange);
            diffuse = vec4(_Color.rgb, 1.0);
            colorRoughness = vec4(mix(vec3(0.04), _Color.rgb, 0.2), _Roughness);
        }
        """);

    /// <summary>
    /// Goes back from the camera along the pixel's ray by the stored distance to find the lit
    /// point. Light falls off as the square of 1 - d² * w: with w at 0.25 it is 0.56 at distance 1
    /// and 0 from 2 on. A stored distance of 0 means that nothing was drawn there: no surface is
    /// lit, and the bulb is tested against the whole view range. The highlight's exponent runs from
    /// 512 at roughness 0 to 1 at roughness 1. Blending adds, so the order of the lamps doesn't
    /// matter.
    /// </summary>
    static readonly Shader Lamp = new("Deferred lamp", """
        #property vector _ColorAndAreaRadius
        #property vector _WorldPosition
        #queue 3000
        #cull Off
        #ztest Always
        #zwrite Off
        #blend One One
        #pass Surface
        varying vec3 at;
        #vertex
        void main()
        {
            at = (toWorld() * vec4(position, 1.0)).xyz;
            gl_Position = _ViewProjection * vec4(at, 1.0);
        }
        #fragment
        uniform sampler2D _NormalDepthMap, _DiffuseColorMap, _ColorRoughnessMap;
        uniform float _ViewRange;
        void main()
        {
            vec2 uv = gl_FragCoord.xy * _TargetSize.zw;
            vec4 normalDepth = texture(_NormalDepthMap, uv), gloss = texture(_ColorRoughnessMap, uv);
            vec3 toViewer = normalize(_CameraPosition - at), place = _CameraPosition - toViewer * normalDepth.w * _ViewRange, way = _WorldPosition.xyz - place;
            float near = max(0.0, 1.0 - dot(way, way) * _WorldPosition.w);
            way = normalize(way);
            float sharp = exp2(9.0 * (1.0 - gloss.a));
            vec3 lit = texture(_DiffuseColorMap, uv).rgb * max(0.0, dot(normalDepth.xyz, way)) + gloss.rgb * sharp * 0.4 * pow(max(0.0, dot(normalDepth.xyz, normalize(way + toViewer))), sharp);
            // The lamp itself, where nothing stands before it.
            float bulb = smoothstep(_ColorAndAreaRadius.w, 0.0, length(cross(toViewer, _WorldPosition.xyz - _CameraPosition)));
            bulb *= step(distance(_WorldPosition.xyz, _CameraPosition), normalDepth.w > 0.0 ? normalDepth.w * _ViewRange : _ViewRange);
            result = vec4(_ColorAndAreaRadius.rgb * (lit * near * near * step(0.001, normalDepth.w) + bulb * 2.0), 0.0);
        }
        """);

    /// <summary>
    /// Corners at ±0.5 times 2 reach the edges of the screen, whatever the camera or the place of
    /// the box. Queue 1000 puts the picture before the lamps at 3000, which add to it.
    /// </summary>
    static readonly Shader Ground = new("Deferred picture", """
        #property texture _MainTex Black
        #queue 1000
        #cull Off
        #zwrite Off
        #pass Surface
        #vertex
        void main() { gl_Position = vec4(position.xy * 2.0, 0.9, 1.0); }
        #fragment
        void main() { result = vec4(texture(_MainTex, gl_FragCoord.xy * _TargetSize.zw).rgb, 1.0); }
        """);

    /// <summary>Ten metres wide to every side, so that a tenth of it is a lamp's reach.</summary>
    static readonly Mesh Flat = Solids.Sheet(Vector3.UnitX * 10, Vector3.UnitZ * 10);

    public override Task Build()
    {
        // Both cameras share the parent's pose, field of view and far plane, because the lamps
        // look up the pictures by screen position. The pictures must be full before the lamps read
        // them, hence the lower Depth of the first.
        var scene = new Template("""
            <Object LocalPosition="0, 3.2, -6.5" LocalRotation="24, 0, 0">
              <Object id="solids" name="Solids"> <Camera Depth="-1" CullingMask="LiveOpaque" FieldOfView="45" Far="30" /> <PBRDeferredRenderTextures /> </Object>
              <Object id="light" name="Light"> <Camera IsOnScreen="true" CullingMask="LiveTransparent" FieldOfView="45" Far="30" /> </Object>
            </Object>
            """, "lamps").Instantiate();
        var picture = Place(Solids.Box(Vector3.One), new(0, 0, 5), new(Ground), "LiveTransparent");
        scene.Find<PBRDeferredRenderTextures>()!.deferredRenderMaterial = picture.Materials[0];
        var light = scene.Transform.Find("Light")!.Object.Get<Camera>()!;

        Place(Solids.Box(new(16, .1f, 16)), new(0, -.05f, 3), Paint("A0A0B0", .35f));
        // Six columns and four rows: number 8 is a ball in column 2, row 1, at x -0.75 and z 0.9,
        // with roughness 0.6. As six is even, balls and boxes alternate by column.
        for (int i = 0; i < 24; i++)
            Place(i % 2 == 0 ? Solids.Ball(.45f) : Solids.Box(new(.7f, .9f, .7f)),
                new(i % 6 * 1.5f - 3.75f, .45f, i / 6 * 1.9f - 1), Paint(((string[])["FFB0A0", "A0E8D0", "FFF0D8"])[i % 3], i % 5 * .2f));
        for (int i = 0; i < Lamps; i++) AddLamp(i, light);
        return Task.CompletedTask;
    }

    static void AddLamp(int number, Camera light)
    {
        // No material is given here, as the light component receives the shader itself.
        var renderer = Place(Flat, default, null, "LiveTransparent");
        var lamp = renderer.Object.Add<PBRDeferredPointLight>();
        (lamp.pointLightShader, lamp.pointLightCamera, lamp.range, lamp.areaLightRadius) = (Lamp, light, 1.7f, .06f);
        lamp.color = Color.Parse(Colors[number % Colors.Length]);
        EachFrame(() =>
        {
            // The number shifts the phase of each lamp, and the three axes run at different
            // speeds, so the lamps don't move as one. Heights stay between 0.1 and 1, among solids
            // that are 0.9 tall.
            float time = (float)Time.Now * .35f + number * 2.4f;
            lamp.Transform.Position = new(
                4.6f * MathF.Sin(time + number), .55f + .45f * MathF.Sin(time * 2.3f), 2 + 3.4f * MathF.Cos(time * .8f + number * 1.7f));
        });
    }

    static Material Paint(string color, float roughness)
    {
        // Each solid gets a material of its own, since colour and roughness are set on the
        // material.
        var paint = new Material(Solid);
        paint.Set("_Color", Color.Parse(color));
        paint.Set("_Roughness", roughness);
        return paint;
    }

    /// <summary>
    /// The layer decides which camera sees the object: LiveOpaque goes into the pictures,
    /// LiveTransparent onto the screen. A layer name that isn't known throws.
    /// </summary>
    static MeshRenderer Place(Mesh mesh, Vector3 place, Material? material, string layer = "LiveOpaque")
    {
        var solid = new SceneObject("Solid") { Layer = Layers.IndexOf(layer)!.Value }.Add<MeshRenderer>();
        (solid.Transform.LocalPosition, solid.Mesh) = (place, mesh);
        if (material != null) solid.Materials = [material];
        return solid;
    }
}
