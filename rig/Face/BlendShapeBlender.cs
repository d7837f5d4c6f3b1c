namespace Tavit.LipSync;

/// <summary>Moves all shapes of a face some way towards others, at once.</summary>
public sealed class BlendShapeBlender(SkinnedRenderer renderer)
{
    public const float Tolerance = 1e-5f;
    readonly float[] sourceWeights = new float[renderer.ShapeCount], targetWeights = new float[renderer.ShapeCount];

    public int WeightCount => sourceWeights.Length;

    public void GetSourceWeightsFromRenderer()
    {
        for (int i = 0; i < WeightCount; i++) sourceWeights[i] = renderer.GetShape(i);
    }

    public void ResetTargetWeights() => Array.Clear(targetWeights);

    /// <returns>0 for a shape that the face doesn't have.</returns>
    public float GetSourceWeight(int index) => (uint)index < WeightCount ? sourceWeights[index] : 0;

    /// <summary>A shape that the face doesn't have is left out.</summary>
    public void SetSourceWeight(int index, float weight)
    {
        if ((uint)index < WeightCount) sourceWeights[index] = weight;
    }

    /// <inheritdoc cref="SetSourceWeight"/>
    public void SetTargetWeight(int index, float weight)
    {
        if ((uint)index < WeightCount) targetWeights[index] = weight;
    }

    /// <returns>False when there are too few; then nothing has changed.</returns>
    public bool SetTargetWeights(float[]? newWeights)
    {
        if (newWeights == null || newWeights.Length < WeightCount)
        {
            Log.Error($"<b>BlendShapeBlender.SetTargetWeights</b>: {nameof(newWeights)} のLengthが足りません（必要: <b>{WeightCount}</b>");
            return false;
        }
        newWeights.AsSpan(0, WeightCount).CopyTo(targetWeights);
        return true;
    }

    /// <param name="targetBlend">0 changes nothing, 1 takes the targets over.</param>
    public void BlendWeights(float targetBlend)
    {
        if (MathF.Abs(targetBlend) < Tolerance) return;
        // Exactly the targets, whatever rounding would make of them.
        if (MathF.Abs(targetBlend - 1) < Tolerance) targetBlend = 1;
        for (int i = 0; i < WeightCount; i++) sourceWeights[i] = (1 - targetBlend) * sourceWeights[i] + targetBlend * targetWeights[i];
    }

    public void ApplyToRenderer()
    {
        for (int i = 0; i < WeightCount; i++) renderer.SetShape(i, sourceWeights[i]);
    }

    /// <summary>Moves the face some way from what it shows now towards these shapes and no others.</summary>
    public void Show(float blend, params ReadOnlySpan<(int Shape, float Weight)> targets)
    {
        GetSourceWeightsFromRenderer();
        ResetTargetWeights();
        foreach (var (shape, weight) in targets) SetTargetWeight(shape, weight);
        BlendWeights(blend);
        ApplyToRenderer();
    }

    /// <summary>Letter case doesn't count, and names in a mesh may carry a prefix that ends in a dot.</summary>
    /// <returns>-1 when the mesh has no such shape.</returns>
    public static int FindShape(Mesh? mesh, string? name) => mesh == null || string.IsNullOrEmpty(name) ? -1 : Array.FindIndex(mesh.BlendShapes,
        shape => shape.Name.Equals(name, StringComparison.OrdinalIgnoreCase) || shape.Name.EndsWith("." + name, StringComparison.OrdinalIgnoreCase));
}
