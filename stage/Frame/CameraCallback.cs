namespace DALU2.Live;

/// <summary>Work that is done once a frame, just before the first camera draws that is as deep as this or deeper.</summary>
public sealed class CameraCallback(Action callBack, float depth, string name)
{
    int frame;

    public void Execute(float currentDepth)
    {
        if (frame == Time.Frame || currentDepth < depth) return;
        // The work may draw pictures itself.
        frame = Time.Frame;
        callBack();
    }

    public override string ToString() => $"({name}, {depth})";
}

public sealed class CameraCallbackManager : StageSingleton<CameraCallbackManager>
{
    /// <summary>A new list after each change: a callback may bring others, or take them away.</summary>
    public IReadOnlyList<CameraCallback> Callbacks { get; private set; } = [];

    public void Add(CameraCallback callback)
    {
        if (!Callbacks.Contains(callback)) Callbacks = [.. Callbacks, callback];
    }

    public void Remove(CameraCallback callback) => Callbacks = [.. Callbacks.Where(other => other != callback)];

    public void Execute(float depth)
    {
        var present = Callbacks;
        for (int i = 0; i < present.Count; i++) present[i].Execute(depth);
    }

    void OnCulling(Camera camera) => Execute(camera.Depth);

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled() => Camera.Culling -= OnCulling;
}
