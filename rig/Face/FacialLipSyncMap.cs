namespace Tavit.LipSync;

/// <summary>The expressions in which a face can speak.</summary>
public sealed class FacialLipSyncMap : DataAsset
{
    [Authored] public string defaultFacialName = "Normal";
    [Authored] public FacialLipSyncEntry?[]? facials;

    /// <summary>One expression: its mouth, its eyebrows and its eyes.</summary>
    public sealed class FacialLipSyncEntry : LipSyncTargetMap
    {
        [Authored] public string? facialName;
        /// <summary>A further shape of the mouth, for lips that can show it.</summary>
        [Authored] public string? facialBlendShape;
        [Authored] public string? eyebrowBlendShape;
        /// <summary>With open eyes.</summary>
        [Authored] public string? eyeBlendShape;
        [Authored] public string? blinkBlendShape;
        [Authored] public float pupilScale = 1;

        public override string ToString() => facialName ?? "";
    }

    public string DefaultFacialName => defaultFacialName;

    public IReadOnlyList<FacialLipSyncEntry?> AllFacials => facials ?? [];

    public List<string> GetFacialNames() =>
        [.. AllFacials.Select(facial => facial?.facialName).Where(name => !string.IsNullOrWhiteSpace(name)).Distinct().Select(name => name!)];

    public FacialLipSyncEntry? GetDefaultFacial() => FindFacial(defaultFacialName);

    /// <summary>The first of that name; letter case doesn't count.</summary>
    public FacialLipSyncEntry? FindFacial(string? facialName) =>
        AllFacials.FirstOrDefault(facial => facial != null && string.Equals(facial.facialName, facialName, FacialLipSyncCache.Comparison));
}

/// <summary>Where the three meshes of a face have the shapes of each expression. Of several with one name, the last one counts.</summary>
public sealed class FacialLipSyncCache
{
    public const StringComparison Comparison = StringComparison.OrdinalIgnoreCase;

    readonly Dictionary<string, CachedFacialEntry> facialMap = new(StringComparer.FromComparison(Comparison));

    /// <summary>Shapes that a mesh lacks are -1.</summary>
    public sealed record CachedFacialEntry(string FacialName, LipSyncTargetCache Mouth, int FacialBlendShape, int Eyebrow, int Eye, int Blink, float PupilScale)
    {
        public override string ToString() => FacialName;
    }

    public FacialLipSyncCache(Mesh? mouth, Mesh? eyes, Mesh? eyebrows, FacialLipSyncMap? map)
    {
        foreach (var facial in map?.AllFacials ?? [])
        {
            if (facial == null) continue;
            facialMap[$"{facial}"] = new($"{facial}", new(mouth, facial), BlendShapeBlender.FindShape(mouth, facial.facialBlendShape),
                BlendShapeBlender.FindShape(eyebrows, facial.eyebrowBlendShape), BlendShapeBlender.FindShape(eyes, facial.eyeBlendShape),
                BlendShapeBlender.FindShape(eyes, facial.blinkBlendShape), facial.pupilScale);
        }
        DefaultFacial = FindFacialOrNull(map?.defaultFacialName);
    }

    public CachedFacialEntry? DefaultFacial { get; }

    public IReadOnlyCollection<string> FacialNames => facialMap.Keys;

    public bool MovesMouth => facialMap.Values.Any(facial => facial.Mouth.CanSpeak || facial.Mouth.Closed >= 0);

    public CachedFacialEntry? FindFacialOrNull(string? facialName) => facialMap.GetValueOrDefault(facialName ?? "");

    public CachedFacialEntry? FindFacialOrDefault(string? facialName) => FindFacialOrNull(facialName) ?? DefaultFacial;
}
