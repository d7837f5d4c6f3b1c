namespace Gallery;

/// <summary>
/// All ways to draw characters, one after the other, two seconds each; "--mode RenderOutlineOnly" stays at one. "--skin 0.2" lights him red
/// and lets his skin take that much of it, "--strokes 6" draws his lines with a pencil.
/// </summary>
public sealed class ShaderModes : StageExhibit
{
    public override string About => "All ways to draw characters, two seconds each.";

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        if (Option("--skin") is { } share)
        {
            stage.CurrentCharacterAnimator!.Object.Add<SkinKeyLightInfluence>().keyLightInfluence = float.Parse(
                share, System.Globalization.CultureInfo.InvariantCulture);
            DALU2.Live.Character.CharacterLightingView.Instance.Light.KeyLightColor = Color.Parse("FF6A5A");
        }
        if (Option("--strokes") is { } size)
            Scene.FindAnywhere<OutlineController>()!.outlinePatternSize = float.Parse(size, System.Globalization.CultureInfo.InvariantCulture);
        var modes = Enum.GetValues<ShaderOverrides.ShaderType>();
        string? only = Option("--mode");
        EachFrame(() => ShaderOverrides.OverrideShaders(only == null ? modes[(int)(Time.Now / 2) % modes.Length]
            : Enum.Parse<ShaderOverrides.ShaderType>(only), Color.Parse("FFE11F")));
        new SceneObject("Usual mode").Add<UsualMode>();
    }

    /// <summary>Whatever is looked at next is drawn as always.</summary>
    sealed class UsualMode : Component
    {
        protected override void OnDestroyed() => ShaderOverrides.ResetShaders();
    }
}
