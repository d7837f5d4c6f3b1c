namespace Tavit;

/// <summary>Hangs something on a bone of a character as soon as he comes to stand below this object, and again when he is changed.</summary>
public sealed class InstantiateChild : Component
{
    [Authored] public Template? sourceObject;
    [Authored] public string parentName = "";
    [Authored] public Vector3 offset = Vector3.UnitY;
    /// <summary>Degrees in the world.</summary>
    [Authored] public Vector3 rotation;

    int lastChildCount;

    protected override void OnUpdate()
    {
        int count = Transform.Children.Count;
        if (count == lastChildCount) return;
        if (count > 0) Instantiate();
        // What it hangs on itself is nobody new.
        lastChildCount = Transform.Children.Count;
    }

    public void Instantiate()
    {
        if (sourceObject == null || parentName == "" || Object.FindChildByName(parentName) is not { } parent) return;
        sourceObject.Instantiate(parent).Transform.SetPlace(parent.Position + offset, Turn.FromAngles(rotation));
    }
}
