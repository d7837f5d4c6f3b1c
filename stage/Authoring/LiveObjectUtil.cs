namespace DALU2;

/// <summary>For tools that make and list what stands in a scene.</summary>
public static class LiveObjectUtil
{
    /// <summary>With the end of the frame. What is gone already needs nothing.</summary>
    public static void Destroy(SceneObject? thing) => thing.Alive()?.Destroy();

    /// <summary>The path of every object in the active scene, as in "/Stage/Lamp".</summary>
    public static Dictionary<SceneObject, string> GetObjectPathMap() => Scene.Active.Roots.SelectMany(root => WithChildren(root.Transform))
        .ToDictionary(place => place.Object, place => "/" + place.Object.Path);

    static IEnumerable<Transform> WithChildren(Transform place) => place.Children.SelectMany(WithChildren).Prepend(place);
}
