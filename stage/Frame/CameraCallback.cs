namespace DALU2.Live;

/// <summary>Work that is done once a frame, just before the first camera draws that is as deep as this or deeper.</summary>
public sealed class CameraCallback(Action callBack, float depth, string name)
{
    int frame;

    public void Execute(float currentDepth)
    {
        if (frame == Time.Frame || currentDepth < depth) return;
        callBack();
        frame = Time.Frame;
    }

    public override string ToString() => $"({name}, {depth})";
}

public sealed class CameraCallbackManager : StageSingleton<CameraCallbackManager>
{
    public HashSet<CameraCallback> Callbacks { get; } = [];

    public void Add(CameraCallback callback) => Callbacks.Add(callback);

    public void Remove(CameraCallback callback) => Callbacks.Remove(callback);

    public void Execute(float depth)
    {
        foreach (var callback in Callbacks) callback.Execute(depth);
    }

    void OnCulling(Camera camera) => Execute(camera.Depth);

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled() => Camera.Culling -= OnCulling;
}
