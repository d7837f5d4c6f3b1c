namespace Tavit;

/// <summary>Puts a bone at a target, between two, or in the middle of several; then moves it by an offset in its parent.</summary>
public sealed class TavitPointConstraint : TavitConstraint
{
    [Authored] public Vector3 localOffset;
    [Authored] public float[]? weights;

    int targetCount;
    float secondShare;

    public override void Initialize()
    {
        targets ??= [];
        weights = NormalizeWeights(RefreshWeights(weights, targets.Length));
        secondShare = Math.Clamp(GetNormalizedTwoTargetWeight(weights), 0, 1);
        targetCount = isEnabled && constrainedObject != null ? targets.Length : 0;
    }

    public override void Apply()
    {
        if (targetCount == 0) return;
        constrainedObject!.Position = targetCount switch
        {
            1 => targets![0].Position,
            2 => Vector3.Lerp(targets![0].Position, targets[1].Position, secondShare),
            _ => Sum(),
        };
        constrainedObject.LocalPosition += localOffset;
    }

    Vector3 Sum()
    {
        var sum = Vector3.Zero;
        for (int i = 0; i < targetCount; i++) sum += targets![i].Position * weights![i];
        return sum;
    }

    /// <summary>Takes the present distance from the targets for the offset.</summary>
    public void ComputeLocalOffset()
    {
        if (constrainedObject.Alive() == null)
        {
            Log.Error("<b>HMPointConstraint</b> : コンストレインされたオブジェクトが設定されていません");
            return;
        }
        var place = constrainedObject!.LocalPosition;
        localOffset = default;
        Initialize();
        Apply();
        localOffset = place - constrainedObject.LocalPosition;
        constrainedObject.LocalPosition = place;
    }

    public static TavitPointConstraint CreateFromEngineConstraint(PositionConstraint sourceConstraint)
    {
        ArgumentNullException.ThrowIfNull(sourceConstraint);
        var made = new TavitPointConstraint
        {
            isEnabled = sourceConstraint.Enabled, constrainedObject = sourceConstraint.Transform,
            targets = sourceConstraint.Targets, weights = sourceConstraint.Weights,
        };
        made.ComputeLocalOffset();
        return made;
    }
}
