namespace Engine;

/// <summary>Something whose shapes can be dialled in by name; weights go from 0 to 1.</summary>
public interface IBlendShapes
{
    /// <summary>The number of a shape, or -1. Names may carry a prefix that ends in a dot.</summary>
    int IndexOfShape(string name);

    float GetShape(int index);

    void SetShape(int index, float weight);
}
