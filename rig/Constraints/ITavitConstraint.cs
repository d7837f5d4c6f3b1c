namespace Tavit;

/// <summary>Places one transform after others. A <see cref="ConstraintController"/> runs them in an order that suits what they depend on.</summary>
public interface ITavitConstraint
{
    bool Enabled { get; set; }

    /// <summary>False while something that it needs is missing.</summary>
    bool IsValid { get; }

    IReadOnlyList<Transform> GetTargets();

    /// <summary>What has to stand still before it runs.</summary>
    List<Transform> FindDependencies();

    Transform? GetConstrainedObject();

    /// <summary>Call it again after changing targets, weights or axes.</summary>
    void Initialize();

    void Apply();
}

/// <summary>A component that places something when its owner says so.</summary>
public class ConstraintBase : Component
{
    public virtual void UpdateConstraint() { }
}

/// <summary>What constraints with targets have in common.</summary>
public abstract class TavitConstraint : ITavitConstraint
{
    [Authored] public bool isEnabled = true;
    [Authored] public Transform? constrainedObject;
    [Authored] public Transform[]? targets;

    public bool Enabled { get => isEnabled; set => isEnabled = value; }

    public bool IsValid => constrainedObject.Alive() != null && targets is { Length: > 0 } && targets.All(t => t.Alive() != null);

    public IReadOnlyList<Transform> GetTargets() => targets ?? [];

    public virtual List<Transform> FindDependencies() => [.. GetTargets()];

    public Transform? GetConstrainedObject() => constrainedObject;

    public abstract void Initialize();

    public abstract void Apply();

    /// <summary>The given weights when there is one for each target, else equal ones.</summary>
    public static float[] RefreshWeights(float[]? weights, int targetCount)
    {
        if (weights?.Length == targetCount) return weights;
        weights = new float[targetCount];
        Array.Fill(weights, 1f / targetCount);
        return weights;
    }

    /// <summary>Makes them add up to 1, unless they come to nothing.</summary>
    public static float[] NormalizeWeights(float[] weights)
    {
        float sum = weights.Sum();
        if (MathF.Abs(sum) <= 1e-4f) return weights;
        for (int i = 0; i < weights.Length; i++) weights[i] /= sum;
        return weights;
    }

    /// <summary>How near to the second of two targets.</summary>
    public static float GetNormalizedTwoTargetWeight(float[]? weights)
    {
        if (weights is not { Length: 2 }) return 1;
        float sum = weights[0] + weights[1];
        return sum == 0 ? .5f : weights[1] / sum;
    }

    public override string ToString()
    {
        string count = targets == null ? "<null>" : $"{targets.Length}";
        return $"{constrainedObject?.Name ?? "<null>"} Enabled: {isEnabled} Targets: {count}";
    }
}
