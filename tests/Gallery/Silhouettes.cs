namespace Gallery;

/// <summary>A paper wall slides past in front of him, and his silhouette shows on it wherever he is behind it.</summary>
public sealed class Silhouettes : StageExhibit
{
    public override string About => "Who is behind the wall shows on it as a silhouette.";

    static readonly Shader Paper = new("Paper wall", """
        #property texture _CharaShaderSilhouetteMap Black
        #property float _CharaShaderSilhouetteBlend 0
        #cull Off
        #pass Surface
        varying vec2 on;
        #vertex
        void main() { on = position.xy; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main()
        {
            float frame = step(0.47, max(abs(fract(on.x) - 0.5), abs(fract(on.y) - 0.5)));
            float figure = texture(_CharaShaderSilhouetteMap, gl_FragCoord.xy * _TargetSize.zw).r * _CharaShaderSilhouetteBlend;
            result = vec4(mix(mix(vec3(0.95, 0.86, 0.66), vec3(0.16, 0.10, 0.25), figure), vec3(0.24, 0.10, 0.06), frame), 1.0);
        }
        """);

    public override async Task Build()
    {
        var registry = new SceneObject("Silhouettes").Add<SceneSilhouetteRenderers>();
        await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        // In the performers' own picture: whatever isn't there lies behind them.
        var wall = new SceneObject("Wall") { Layer = Layers.Character }.Add<MeshRenderer>();
        wall.Mesh = new() { Positions = [new(-1, 0, 0), new(-1, 2, 0), new(1, 2, 0), new(1, 0, 0)], Indices = [0, 1, 2, 0, 2, 3] };
        wall.Mesh.Changed();
        wall.Materials = [new(Paper)];
        registry.AddMaskRenderer(wall);
        DALU2.Live.LiveApplication.Instance.MainCamera.Object.Add<SilhouetteCamera>();
        EachFrame(() => wall.Transform.Position = new(1.6f * MathF.Sin((float)Time.Now * .8f), 0, .8f));
    }
}
