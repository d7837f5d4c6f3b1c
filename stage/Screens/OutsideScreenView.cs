namespace DALU2.Live;

/// <summary>A wall of cells all round the stage, each of which shows the same; up to three fields of colour lie over parts of it.</summary>
public sealed class OutsideScreenView : MixingScreenView
{
    static readonly SlotRules Ground = new(SlotCells.Tiled, SlotBlending.None, Premultiplied.Always),
        Over = new(SlotCells.Tiled, SlotBlending.Keywords, Premultiplied.ForPma) { Idle = ScreenBlendMode.Alpha };
    static readonly PropertyId Division = "_Division";

    [Authored] DomeShape _meshSetting = new();
    [Authored] List<FadeColorSetting> _fadeColorSettings = [];

    public void SetFadeColorSetting(int index, FadeColorSetting setting) => setting.PutInto(_fadeColorSettings, index);

    protected override void OnCreated() => UpdateMesh();

    /// <summary>For when its shape has changed.</summary>
    public void UpdateMesh()
    {
        var mesh = _meshSetting.ToMesh();
        foreach (var renderer in Surfaces) renderer.Mesh = mesh;
    }

    protected override SlotRules[] Slots { get; } = [Ground, Over];

    public override void UpdateView()
    {
        base.UpdateView();
        Material.Set(Division, (float)_meshSetting.MeshDivision);
        FadeColorSetting.Show(_fadeColorSettings, Material);
    }
}

/// <summary>A field of colour on a wall of cells: all that it covers is multiplied by one colour and gets another added.</summary>
public sealed class FadeColorSetting
{
    /// <summary>More than these are not seen.</summary>
    const int Fields = 3;
    static readonly PropertyId[] FadeColor = Names("_FadeColor"), FadeAdditive = Names("_FadeAdditive"), FadeRange = Names("_FadeRange");

    [Authored] public Color Color = Color.White, AdditiveColor = Color.Black;
    [Authored] public float ColorLightness = 1, AdditiveColorLightness = 1;
    /// <summary>Its middle and half its size, as shares of the circle and of the way from pole to pole.</summary>
    [Authored] public float PositionX = .5f, PositionY = .5f, RangeX, RangeY;

    static readonly FadeColorSetting None = new();

    static PropertyId[] Names(string start) => [.. Enumerable.Range(0, Fields).Select(i => PropertyId.Of($"{start}{i}"))];

    /// <summary>What lies before it in the list changes nothing until it is set.</summary>
    public void PutInto(List<FadeColorSetting> fields, int index)
    {
        while (fields.Count <= index) fields.Add(new());
        fields[index] = this;
    }

    /// <summary>All that the shader knows: where there is none any more, nothing is left of the one before.</summary>
    public static void Show(List<FadeColorSetting> fields, ScreenTarget target)
    {
        for (int i = 0; i < Fields; i++) (i < fields.Count ? fields[i] : None).Show(target, i);
    }

    void Show(ScreenTarget target, int index)
    {
        target.Set(FadeColor[index], Brighten(Color, ColorLightness));
        target.Set(FadeAdditive[index], Brighten(AdditiveColor, AdditiveColorLightness));
        target.Set(FadeRange[index], new Vector4(PositionX, PositionY, RangeX, RangeY));
    }

    static Vector4 Brighten(Color color, float light) => new Color(color.R * light, color.G * light, color.B * light, color.A).ToLinear().Vector;
}

public sealed class OutsideScreenColorTimelineTrack() : Track<OutsideScreenView>("Color");

public sealed class OutsideScreenColorTimelineClip : TellingClip<OutsideScreenView>
{
    [Authored] public int Index;
    [Authored] public FadeColorSetting FadeColorSetting = new();

    protected override void Tell(OutsideScreenView target, in TimelineFrame frame) => target.SetFadeColorSetting(Index, FadeColorSetting);
}
