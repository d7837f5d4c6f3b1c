/*
 * Keeps corners in one batch and beside it a list of runs: where each starts and which texture it
 * reads. A run ends where the next starts, so Use has to come before the quads it is meant for;
 * quads ahead of the first run would not be drawn. Draw makes one call per run, with a material
 * chosen by texture and alpha. Materials and the property block are shared by all instances.
 */
namespace Engine;

/// <summary>Quads in their order, drawn in one call for as long as they need the same texture.</summary>
sealed class QuadRuns
{
    static readonly PropertyId MainTexture = "_Texture", MaskTexture = "_MaskTex", MaskTransform = "_MaskUVTransform", Behind = "_Behind";
    static readonly PropertyBlock Values = new();
    static readonly Dictionary<(bool IsOpaque, bool IsLight, bool IsMasked, bool HidesAll), Material> Materials = [];
    readonly QuadBatch<QuadCorner> quads = new();
    readonly List<(int Start, OwnTexture? Texture)> runs = [];

    public int Count => quads.Count;

    public int Draws => runs.Count;

    /// <summary>Cameras may draw into one of the textures at any time.</summary>
    public bool HasOwnTextures => runs.Exists(static r => r.Texture is { HasAlpha: false });

    /// <summary>The upright rectangle around everything, on whole pixels.</summary>
    public Rect Bounds
    {
        get
        {
            // Needs at least one quad, or these starting values become the edges; FadeTogether
            // checks Count first. Edges round outwards: 3.2 to 7.1 gives 3 to 8.
            Vector2 least = new(float.MaxValue), most = new(float.MinValue);
            foreach (ref readonly var corner in quads.Corners) (least, most) = (Vector2.Min(least, corner.Position), Vector2.Max(most, corner.Position));
            return Rect.FromEdges(MathF.Floor(least.X), MathF.Floor(least.Y), MathF.Ceiling(most.X), MathF.Ceiling(most.Y));
        }
    }

    public void Clear()
    {
        quads.Clear();
        runs.Clear();
    }

    /// <summary>What follows is filled from this texture; from the atlas when there is none.</summary>
    public void Use(OwnTexture? texture)
    {
        // Records compare by their members, so separate but equal OwnTextures continue the same
        // run.
        if (runs.Count == 0 || runs[^1].Texture != texture) runs.Add((quads.Count, texture));
    }

    public Span<QuadCorner> Add() => quads.Add();

    public void Add(QuadRuns others)
    {
        for (int i = 0; i < others.runs.Count; i++)
        {
            Use(others.runs[i].Texture);
            // Quad 3 has corners 12 to 15. They are copied, so the caller may clear the others
            // afterwards.
            for (int quad = others.runs[i].Start, end = others.EndOf(i); quad < end; quad++) others.quads.Corners.Slice(quad * 4, 4).CopyTo(quads.Add());
        }
    }

    public void Draw(Texture atlas)
    {
        for (int i = 0; i < runs.Count; i++)
        {
            var (start, own) = runs[i];
            Values.Set(MainTexture, own?.Texture ?? atlas);
            // Set even when null, since the shared block still holds the previous run's mask.
            Values.Set(MaskTexture, own?.Mask);
            if (own?.Mask != null) Values.Set(MaskTransform, own.MaskTransform);
            quads.Draw(MaterialFor(own, IsSolid(start, EndOf(i))), start, EndOf(i) - start, Values);
        }
    }

    bool IsSolid(int start, int end)
    {
        // One corner below full alpha decides for the whole run.
        foreach (ref readonly var corner in quads.Corners[(start * 4)..(end * 4)])
            if (corner.Color >> 24 < 255) return false;
        return true;
    }

    static Material MaterialFor(OwnTexture? own, bool isSolid)
    {
        (bool IsOpaque, bool IsLight, bool IsMasked, bool HidesAll) key = own == null ? default
            : (!own.HasAlpha, own.Texture.GivesOnlyLight, own.Mask != null, isSolid && own is { HasAlpha: false, Mask: null });
        // Solidity is part of the key, so an unmasked picture without alpha changes its material
        // when it starts to fade.
        if (Materials.TryGetValue(key, out var material)) return material;
        material = new(Shader.Find("Interface"));
        material.Keywords["OPAQUE"] = key.IsOpaque;
        material.Keywords["LIGHT"] = key.IsLight;
        material.Keywords["MASKED"] = key.IsMasked;
        if (key.HidesAll) material.Set(Behind, (int)Blend.Zero);
        return Materials[key] = material;
    }

    /// <summary>
    /// With runs starting at 0 and 6 and 10 quads in all, the first ends at 6 and the last at 10.
    /// </summary>
    int EndOf(int run) => run + 1 < runs.Count ? runs[run + 1].Start : quads.Count;
}
