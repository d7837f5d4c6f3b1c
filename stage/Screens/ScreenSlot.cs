namespace DALU2.Live;

/// <summary>How a kind of screen draws the cells of a film.</summary>
public enum SlotCells
{
    /// <summary>Once, or repeated when the film says so.</summary>
    AsSet,
    /// <summary>Always repeated.</summary>
    Repeated,
    /// <summary>The screen is a wall of cells that count themselves; the film's period says how many it covers.</summary>
    Tiled,
}

/// <summary>How a screen tells its shader in which way a layer covers those below.</summary>
public enum SlotBlending { None, Keywords, Number }

public enum Premultiplied { Never, ForPma, Always }

/// <summary>What differs between the layers of one kind of screen and those of another.</summary>
public readonly record struct SlotRules(SlotCells Cells, SlotBlending Blending, Premultiplied Premultiplied)
{
    /// <summary>The mode whose keyword an empty layer, or one without blending, has on; none leaves them alone.</summary>
    public ScreenBlendMode? Idle { get; init; }
    /// <summary>Pictures may lie on other texture coordinates than the first, or be thrown on.</summary>
    public bool HasUvSource { get; init; }

    public TextureMovieCaps FilmCaps => TextureMovieCaps.Color | TextureMovieCaps.MixFrames | TextureMovieCaps.LookupTable
        | (Cells == SlotCells.Tiled ? TextureMovieCaps.IntegralLoop : TextureMovieCaps.CellTransform | TextureMovieCaps.CellLoop)
        | (Blending != SlotBlending.None ? TextureMovieCaps.BlendMode : 0) | (HasUvSource ? TextureMovieCaps.UvSource : 0);

    public UvAnimationCaps PictureCaps =>
        UvAnimationCaps.Color | (Blending != SlotBlending.None ? UvAnimationCaps.BlendMode : 0) | (HasUvSource ? UvAnimationCaps.UvSource : 0);

    public CameraScreenCaps CameraCaps =>
        CameraScreenCaps.Color | (Blending != SlotBlending.None ? CameraScreenCaps.BlendMode : 0) | (HasUvSource ? CameraScreenCaps.UvSource : 0);
}

/// <summary>Where the values and keywords of a screen go: into a material of its own, or to renderers that have copies of one.</summary>
public readonly record struct ScreenTarget(Material? Own, InstancedMaterialRendererGroup? Group)
{
    public static implicit operator ScreenTarget(Material own) => new(own, null);

    public static implicit operator ScreenTarget(InstancedMaterialRendererGroup group) => new(null, group);

    public void Set(PropertyId id, float value) => Set(new(id, MaterialPropertyType.Float) { FloatValue = value });

    public void Set(PropertyId id, Vector4 value) => Set(new(id, MaterialPropertyType.Vector) { VectorValue = value });

    /// <summary>Without one the shader takes the global texture.</summary>
    public void Set(PropertyId id, Texture? value)
    {
        if (Own != null) Own.Set(id, value);
        // Its renderers keep what they have until they get another.
        else Group!.SetTexture(id, value ?? Shader.Globals.GetTexture(id));
    }

    public void Set(PropertyId id, in Matrix4x4 value) => Set(new(id, MaterialPropertyType.Matrix) { Matrix4X4 = value });

    void Set(in MaterialPropertyInfo info)
    {
        if (Own != null) info.WriteTo(Own);
        else Group!.SetProperty(in info);
    }

    public void Switch(string keyword, bool on)
    {
        if (Own != null) Own.Keywords[keyword] = on;
        else if (on) Group!.EnableKeyword(keyword);
        else Group!.DisableKeyword(keyword);
    }
}

/// <summary>One layer of a screen, as its shader knows it by number. All kinds of screens show their pictures through it.</summary>
public sealed class ScreenSlot(int number)
{
    static readonly Vector4 Everywhere = new(-1000, -1000, 2000, 2000);
    static readonly ScreenSlot[] All = [new(1), new(2), new(3)];

    readonly string uv = $"TEXTURE{number}_UV", uvMix = $"TEXTURE{number}_UV_MIX", loop = $"TEXTURE{number}_LOOP", loopMix = $"TEXTURE{number}_LOOP_MIX",
        lutXYtoUV = $"TEXTURE{number}_LUT_XY_TO_UV", blendAlpha = $"_TEXTURE{number}_BLEND_ALPHA", blendPma = $"_TEXTURE{number}_BLEND_PMA",
        mappingUv = $"_TEXTURE{number}_MAPPING_UV", mappingProjection = $"_TEXTURE{number}_MAPPING_PROJECTION";

    readonly PropertyId mainTex = number == 1 ? "_MainTex" : $"_MainTex{number}", texColor = $"_Tex{number}Color", texTransform = $"_Tex{number}Transform",
        cellUV = $"_Tex{number}CellUV", texMixParams = $"_Tex{number}MixParams", lutTexture = $"_Tex{number}Lut", uvIndex = $"_Tex{number}UvIndex",
        projectionCameraVPT = $"_Tex{number}ProjectionCameraVPT", blendMode = $"_Tex{number}BlendMode",
        texLoopTransform = $"_Tex{number}LoopTransform", texLoopShift = $"_Tex{number}LoopShift";

    /// <param name="number">From 1, the lowest layer, to 3.</param>
    public static ScreenSlot Number(int number) => All[number - 1];

    /// <summary>Nothing is seen of it any more.</summary>
    public void Clear(ScreenTarget target, in SlotRules rules)
    {
        SwitchContent(target, null);
        if (rules.HasUvSource) SwitchMapping(target, null);
        if (rules.Idle is { } idle) SwitchBlending(target, idle);
    }

    /// <param name="projector">Throws pictures on whose <see cref="UvSource"/> says so.</param>
    public void Show(ScreenTarget target, in LayerPicture picture, in SlotRules rules, Camera? projector = null)
    {
        var film = picture.Film;
        bool isRepeated = rules.Cells switch { SlotCells.AsSet => film is { CellLoop: true }, SlotCells.Tiled => film != null, _ => true };
        SwitchContent(target, film is { Mix2Frames: true } ? isRepeated ? loopMix : uvMix : isRepeated ? loop : uv);
        target.Switch(lutXYtoUV, film is { LutMode: LutMode.XYtoUV });
        target.Set(mainTex, picture.Texture);
        target.Set(texColor, Premultiply(picture.Light, rules.Premultiplied == Premultiplied.Always
            || rules.Premultiplied == Premultiplied.ForPma && picture.BlendMode == ScreenBlendMode.Pma).Vector);
        target.Set(cellUV, !isRepeated && picture.Texture is { WrapX: TextureWrap.Repeat } ? Everywhere : picture.Cell);
        target.Set(texMixParams, new Vector4(picture.NextCell.X - picture.Cell.X, picture.NextCell.Y - picture.Cell.Y, picture.MixRate, 0));
        if (film is { LutMode: LutMode.XYtoUV }) target.Set(lutTexture, film.LutTexture);
        if (film != null && rules.Cells == SlotCells.Tiled) ShowTiled(target, film, picture.Cell);
        else target.Set(texTransform, film == null || isRepeated ? picture.Place : picture.Place * LayerPlace.OfCell(picture.Cell));
        if (rules.Blending == SlotBlending.Keywords) SwitchBlending(target, picture.BlendMode);
        else if (rules.Blending == SlotBlending.None && rules.Idle is { } idle) SwitchBlending(target, idle);
        else if (rules.Blending == SlotBlending.Number) SetBlendNumber(target, picture.BlendMode);
        if (rules.HasUvSource) SetUvSource(target, picture.UvSource, projector);
    }

    /// <summary>How many cells of the wall the film covers, and how its rows are shifted. A period of 0 counts as 1.</summary>
    void ShowTiled(ScreenTarget target, TextureMovieSetting film, Vector4 cell)
    {
        var period = Vector2.Max(film.LoopPeriod, Vector2.One);
        var offset = film.LoopOffset / period;
        target.Set(texTransform, LayerPlace.OfCell(cell));
        target.Set(texLoopTransform, LayerPlace.Scale(1 / period.X, 1 / period.Y) * LayerPlace.Move(offset));
        target.Set(texLoopShift, film.LoopShift >= 0 ? new Vector4(film.LoopShift / period.X, 0, 0, 0) : new(0, -film.LoopShift / period.Y, 0, 0));
    }

    void SwitchContent(ScreenTarget target, string? content)
    {
        target.Switch(uv, content == uv);
        target.Switch(uvMix, content == uvMix);
        target.Switch(loop, content == loop);
        target.Switch(loopMix, content == loopMix);
        if (content == null) target.Switch(lutXYtoUV, on: false);
    }

    void SwitchBlending(ScreenTarget target, ScreenBlendMode mode)
    {
        target.Switch(blendPma, mode == ScreenBlendMode.Pma);
        target.Switch(blendAlpha, mode != ScreenBlendMode.Pma);
    }

    void SetBlendNumber(ScreenTarget target, ScreenBlendMode mode)
    {
        if (mode is ScreenBlendMode.Alpha or ScreenBlendMode.Pma or ScreenBlendMode.Add) target.Set(blendMode, mode - ScreenBlendMode.Alpha);
    }

    void SwitchMapping(ScreenTarget target, UvSource? source)
    {
        target.Switch(mappingUv, source is <= UvSource.UV4);
        target.Switch(mappingProjection, source == UvSource.Projection);
    }

    void SetUvSource(ScreenTarget target, UvSource source, Camera? projector)
    {
        SwitchMapping(target, source);
        if (source == UvSource.Projection)
            target.Set(projectionCameraVPT, projector.Alive() is { } camera ? camera.View * camera.Projection : Matrix4x4.Identity);
        else target.Set(uvIndex, (float)source);
    }

    public static Color Premultiply(Color color, bool really = true) => really ? new(color.R * color.A, color.G * color.A, color.B * color.A, color.A) : color;
}
