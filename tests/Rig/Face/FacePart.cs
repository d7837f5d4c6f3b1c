namespace Tests.Rig;

static class FacePart
{
    /// <summary>Makes a part of a face that has shapes and no skin.</summary>
    public static SkinnedRenderer Make(string name, Transform? parent, params string[] shapes)
    {
        var part = new SceneObject(name, parent).Add<SkinnedRenderer>();
        part.Mesh = new() { BlendShapes = [.. shapes.Select(shape => new BlendShape(shape, [], []))] };
        return part;
    }
}
