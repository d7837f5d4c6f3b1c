using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>Three men who walk round each other with hardly any room.</summary>
public abstract class CloseRanks : StageExhibit
{
    protected static Camera Viewer => Scene.FindAnywhere<DALU2.Live.LiveMainCameraEffect>()!.PerformerCamera;

    protected static async Task<Transform[]> Circle(float radius)
    {
        var stage = await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        var men = await Gather((15, "jumpingjack_2"), (6, "march_2"), (51, "squat_2"));
        stage.UpdateCameraState(new() { Position = new(0, 1.5f, 4.2f), LookAtPosition = new(0, .95f, 0), FieldOfView = 36 });
        EachFrame(() =>
        {
            foreach (var (i, man) in men.Index())
            {
                var (sin, cos) = MathF.SinCos((float)Time.Now * .5f + i * MathF.Tau / men.Length);
                man.LocalPosition = new(sin * radius * 1.6f, 0, cos * radius);
            }
        });
        return men;
    }
}

/// <summary>A man who stands farther away is drawn earlier, and whole: no arm reaches through the man before it.</summary>
public sealed class StrictOrder : CloseRanks
{
    public override string About => "Three men too close to each other, drawn one after the other: no arm comes out of another's chest.";

    static readonly Shader Lay = new("Lay figures over", """
        #property texture _BlendTex Clear
        #fullscreen Lay
        #zwrite On
        void main()
        {
            result = texture(_BlendTex, uv);
            if (result.a == 0.0) discard;
            // They stand in the middle of the stage; the floor under their toes lies a little before it.
            vec4 middle = _ViewProjection * vec4(0.0, 1.0, 0.9, 1.0);
            gl_FragDepth = middle.z / middle.w * 0.5 + 0.5;
        }
        """);

    public override async Task Build()
    {
        var men = await Circle(.16f);
        var order = Viewer.Object.Add<RenderCharacterTargets>();
        order.effectShader = Lay;
        foreach (var man in men) order.RegisterCharacter(man.Object, man.Object.FindChildByName("Hips")!);
    }
}

/// <summary>Each man's hair has a number in the stencil, by which an effect over the whole picture finds him.</summary>
public sealed class NumberedFigures : CloseRanks
{
    public override string About => "The nearest of three men has golden hair, the second pink, the farthest blue, whoever it is.";

    static readonly Shader Dye = new("Dye", """
        #property color _Color FFFFFF
        #property int _Number 1
        #fullscreen Dye
        #stencil [_Number] Equal Keep
        #blend SourceAlpha OneMinusSourceAlpha Zero One
        void main() { result = vec4(_Color.rgb, 0.55); }
        """);

    public override async Task Build()
    {
        await Circle(.5f);
        Viewer.Object.Add<CharacterStencilSorterBehaviour>().FindAllStencilCharacters();
        var dyes = new CommandList("Dyes");
        foreach (var (i, color) in new[] { "70B0FF", "FF80C0", "FFD020" }.Index())
        {
            var dye = new Material(Dye);
            dye.Set("_Color", Color.Parse(color));
            dye.Set("_Number", i + 1);
            dyes.FullScreen(CommandTexture.None, CommandTexture.CameraTarget, dye);
        }
        Viewer.Attach(HookPoint.AfterOpaque, dyes);
    }
}
