/*
 * Shows two ways to darken the floor under a dancing man, which take turns. A shadow camera draws
 * him from the lamp with the Nearness shader, and the Floor shader compares its own points with
 * that map. While the shadows are off, a soft spot that has him as its root is shown instead.
 * Build sets up both, and one callback for each frame turns the lamp and chooses between them.
 */
namespace Gallery;

/// <summary>A low lamp circles round a man and throws his whole shadow over the floor. For some seconds it is out; then a soft spot lies under him.</summary>
public sealed class LongShadow : StageExhibit
{
    public override string About => "A low lamp throws his long shadow; while it is out, a soft spot follows his hips.";

    /// <summary>What isn't drawn stays 0, as far away as can be.</summary>
    static readonly Shader Nearness = new("Nearness", """
        #cull Off
        #pass Nearness
        #vertex
        void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(1.0 - gl_FragCoord.z); }
        """);

    /// <summary>
    /// The floor projects each point into the lamp's view and compares nearness, 1 minus depth,
    /// with nine texels around it. Each texel at least as near as the point plus a tenth of the
    /// bias adds a ninth: five of nine give 0.56. A point at depth 0.6 with bias 0.2 needs 0.42 in
    /// the map. Without the keyword the shadow stays 0 and only the tiles are seen.
    /// </summary>
    static readonly Shader Floor = new("Floor in shadow", """
        #keywords GLOBAL_ENABLE_DROP_SHADOW
        #cull Off
        #pass Surface
        varying vec3 place;
        #vertex
        void main() { place = (toWorld() * vec4(position, 1.0)).xyz; gl_Position = _ViewProjection * vec4(place, 1.0); }
        #fragment
        uniform mat4 ShadowLightViewMtx, ShadowLightProjMtx;
        uniform sampler2D ShadowMap;
        uniform float ShadowStrength, ShadowBias, ShadowNoiseSpread;
        void main()
        {
            vec2 tile = floor(place.xz * 2.0);
            vec3 color = mix(vec3(0.36, 0.17, 0.09), vec3(0.43, 0.22, 0.12), mod(tile.x + tile.y, 2.0));
            float shadow = 0.0;
        #ifdef GLOBAL_ENABLE_DROP_SHADOW
            vec3 seen = (ShadowLightProjMtx * ShadowLightViewMtx * vec4(place, 1.0)).xyz * 0.5 + 0.5;
            for (int i = 0; i < 9; i++)
            {
                vec2 aside = vec2(i % 3 - 1, i / 3 - 1) * ShadowNoiseSpread;
                shadow += step(1.0 - seen.z + ShadowBias * 0.1, texture(ShadowMap, seen.xy + aside).r) / 9.0;
            }
        #endif
            result = vec4(mix(color, vec3(0.03, 0.015, 0.07), shadow * ShadowStrength * 0.85), 1.0);
        }
        """);

    /// <summary>
    /// The distance is taken in the sheet's own coordinates, so the spot keeps its form wherever it
    /// moves. Opacity is 0.8 up to 0.05 from the middle, 0.4 at 0.25 and 0 from 0.45 on, just
    /// inside the sheet's edge at 0.5.
    /// </summary>
    static readonly Shader Spot = new("Soft spot", """
        #cull Off
        #queue 2400
        #zwrite Off
        #blend SourceAlpha OneMinusSourceAlpha Zero One
        #pass Surface
        varying vec2 on;
        #vertex
        void main() { on = position.xz; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(0.03, 0.015, 0.07, 0.8 * smoothstep(0.45, 0.05, length(on))); }
        """);

    public override async Task Build()
    {
        var stage = await OpenStage(6, "motions/jumpingjack_2", LiveSceneType.Training);
        // Otherwise the stage's own floor shadow would mix with the two shown here.
        Scene.FindAnywhere<DALU2.Live.FloorShadow>()!.Enabled = false;
        var man = stage.CurrentCharacterAnimator!.Object;
        stage.UpdateCameraState(new() { Position = new(0, 2.6f, 5.4f), LookAtPosition = new(0, .6f, 0), FieldOfView = 38 });

        var lamp = new SceneObject("Lamp");
        var enabler = new SceneObject("Shadows").Add<ShadowEnabler>();
        var shadows = new SceneObject("Shadow camera", enabler.Transform);
        (shadows.Add<Camera>().Depth, shadows.Get<Camera>()!.Far) = (-30, 20);
        var map = shadows.Add<ShadowCamera>();
        (map.shadowLight, map.shadowMapShader, map.shadowMapResolution) = (lamp, Nearness, 1024);
        map.SetShadowTarget(man);
        Lay("Floor", 4, .01f, Floor).Object.Add<DropShadowPlane>().shadowCamera = map;

        var spot = Lay("Spot", .5f, .02f, Spot).Object.Add<BlobShadow>();
        spot.rootObject = man;
        EachFrame(() =>
        {
            // The sine swings the lamp between 110 and 250 degrees and back in about 10.5 seconds;
            // it goes on turning while the shadows are off.
            lamp.Transform.Rotation = Turn.FromAngles(32, 180 + 70 * MathF.Sin((float)Time.Now * .6f), 0);
            // Of every eight seconds the first five have the cast shadow, the last three the spot.
            enabler.enableShadows = Time.Now % 8 < 5;
            spot.Object.Active = !enabler.enableShadows;
        });
    }

    /// <summary>
    /// Lays a level sheet that reaches half to each side of its middle. The heights differ, 0.01
    /// for the floor and 0.02 for the spot, so that the two don't lie in one plane.
    /// </summary>
    static MeshRenderer Lay(string name, float half, float height, Shader shader)
    {
        var laid = new SceneObject(name).Add<MeshRenderer>();
        laid.Transform.Position = new(0, height, 0);
        laid.Mesh = Solids.Sheet(Vector3.UnitX * half, Vector3.UnitZ * half);
        laid.Materials = [new(shader)];
        return laid;
    }
}
