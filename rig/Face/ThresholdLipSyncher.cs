namespace Tavit.LipSync;

/// <summary>The shapes of a mouth that knows each vowel large and small.</summary>
public sealed class ThresholdLipSyncMap : DataAsset
{
    [Authored] public string aLargeBlendShape = "M_Mth_B_A", iLargeBlendShape = "M_Mth_B_I", uLargeBlendShape = "M_Mth_B_U",
        eLargeBlendShape = "M_Mth_B_E", oLargeBlendShape = "M_Mth_B_O";
    [Authored] public string aSmallBlendShape = "M_Mth_B_As", iSmallBlendShape = "M_Mth_B_Is", uSmallBlendShape = "M_Mth_B_Us",
        eSmallBlendShape = "M_Mth_B_Es", oSmallBlendShape = "M_Mth_B_Os";

    /// <summary>Five large ones, then five small ones.</summary>
    public string[] Names =>
    [
        aLargeBlendShape, iLargeBlendShape, uLargeBlendShape, eLargeBlendShape, oLargeBlendShape,
        aSmallBlendShape, iSmallBlendShape, uSmallBlendShape, eSmallBlendShape, oSmallBlendShape,
    ];
}

/// <summary>As in drawn films: each vowel is formed large, small or not at all, and the mouth changes quickly between these.</summary>
public sealed class ThresholdLipSyncher : VowelLipSyncher
{
    const int Vowels = 5;

    /// <summary>How much of a vowel makes its large shape.</summary>
    [Authored] public float largeTargetThreshold = .8f;
    /// <summary>How much of it makes at least the small one.</summary>
    [Authored] public float smallTargetThreshold = .2f;
    [Authored] public ThresholdLipSyncMap? blendShapeMap;
    /// <summary>Weight per second.</summary>
    [Authored] public float blendSpeed = 10;

    readonly WeightBlender[] weights = new WeightBlender[2 * Vowels];
    WeightBlender animationToLipSync;
    int[] shapes = [];
    BlendShapeBlender? mouth;

    /// <summary>Moves steadily to wherever it is sent.</summary>
    public record struct WeightBlender(float currentWeight)
    {
        const float Tolerance = 1e-4f;

        public float BlendTo(float targetWeight, float blendSpeed, float deltaTime)
        {
            float way = targetWeight - currentWeight, left = way - MathF.CopySign(blendSpeed * deltaTime, way);
            bool arrives = blendSpeed < Tolerance || MathF.Abs(way) < Tolerance || MathF.Abs(left) < Tolerance || way * left < Tolerance;
            return currentWeight = arrives ? targetWeight : targetWeight - left;
        }
    }

    public void FindDefaultFacialRenderers(SceneObject? rootObject = null)
    {
        mouthRenderer = FindPart(rootObject, MouthName);
        if (mouthRenderer == null)
            Log.Warning($"<b>{Object.Name}</b> : ThresholdLipSyncher: SkinnedMeshRenderer が見つかりません: <b>{MouthName}</b>");
    }

    protected override void FindShapes()
    {
        var mesh = mouthRenderer?.Mesh;
        string[] names = (blendShapeMap ?? new()).Names;
        shapes = [.. names.Select(name => BlendShapeBlender.FindShape(mesh, name))];
        foreach (var (name, shape) in names.Zip(shapes))
            if (shape < 0) Log.Error($"<b>{mesh?.Name}</b> : ブレンドシェイプが見つかりません: <b>{name}</b>");
        mouth = shapes.Max() >= 0 ? new(mouthRenderer!) : null;
    }

    protected override void OnLateUpdate()
    {
        if (mouth == null || mouthRenderer.Alive() == null) return;
        var heard = audioAnalyzer.Read();
        ReadOnlySpan<float> vowels = [heard.A, heard.I, heard.U, heard.E, heard.O];
        float sum = 0;
        for (int i = 0; i < shapes.Length; i++)
        {
            float vowel = vowels[i % Vowels];
            bool isLarge = vowel >= largeTargetThreshold, isShown = i < Vowels ? isLarge : !isLarge && vowel >= smallTargetThreshold;
            sum += weights[i].BlendTo(isShown ? 1 : 0, blendSpeed, Time.Delta);
        }
        float blend = weight * animationToLipSync.BlendTo(sum < BlendShapeBlender.Tolerance ? 0 : 1, blendSpeed, Time.Delta);

        // What the animation made of these shapes never counts.
        Span<(int, float)> targets = stackalloc (int, float)[shapes.Length];
        for (int i = 0; i < shapes.Length; i++)
        {
            targets[i] = (shapes[i], weights[i].currentWeight / MathF.Max(1, sum));
            if (shapes[i] >= 0) mouthRenderer!.SetShape(shapes[i], 0);
        }
        if (blend > BlendShapeBlender.Tolerance) mouth.Show(blend, targets);
    }
}
