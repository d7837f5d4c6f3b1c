namespace DALU2.Live;

/// <summary>
/// Keeps what is to be read on a flat screen where the viewer sees it: the interface lies over much of the picture, and the camera moves. A screen of
/// which too little is seen shows its patterns alone.
/// </summary>
[Runs(Late = LateOrder.StageObjects)]
public sealed class ScreenWindow : Component
{
    /// <summary>What the interface covers at the edges of the picture during a training, in heights of it.</summary>
    const float CoveredLeft = .475f, CoveredRight = .22f;

    /// <summary>What it covers from above on this screen's side of the picture.</summary>
    [Authored] float _coveredTop;

    /// <summary>Half of the column in the middle that belongs to the instructor.</summary>
    const float His = .2f;

    /// <summary>Of the screen's width: what has to be seen, what a picture needs, and how small it may become.</summary>
    const float Least = .22f, Needed = .75f, Smallest = .7f;

    /// <summary>Spectators stand before the lower edge.</summary>
    const float Heads = .1f;

    static readonly PropertyId WindowTransform = "_WindowTransform";

    Renderer screen = null!;

    /// <summary>The middle of what is to be read, from (0, 0) to (1, 1) on the screen; none while it can't be seen.</summary>
    public Vector2? Middle { get; private set; }

    protected override void OnCreated() => screen = Object.Get<Renderer>()!;

    protected override void OnLateUpdate()
    {
        var (middle, size) = StageShow.HasInstance && StageShow.Instance.IsFilmed ? (new(.5f), 1) : Fit(LiveApplication.Instance.MainCamera);
        Middle = middle;
        screen.Values.Set(WindowTransform, LayerPlace.Move(-(middle ?? new(9))) * LayerPlace.Scale(1 / size, 1 / size) * LayerPlace.Move(new(.5f)));
    }

    (Vector2? Middle, float Size) Fit(Camera camera)
    {
        Vector3 lowerLeft = camera.ToViewport(screen.Mesh!.Positions[0]), upperRight = camera.ToViewport(screen.Mesh.Positions[2]);
        bool isRight = lowerLeft.X + upperRight.X > 1;
        float left = Share(lowerLeft.X, upperRight.X, isRight ? .5f + His / camera.Aspect : CoveredLeft / camera.Aspect),
            right = Share(lowerLeft.X, upperRight.X, isRight ? 1 - CoveredRight / camera.Aspect : .5f - His / camera.Aspect),
            top = Share(lowerLeft.Y, upperRight.Y, 1 - _coveredTop);
        return (right - left < Least || top < Least ? null : new Vector2(left + right, Heads + top) / 2, Math.Clamp((right - left) / Needed, Smallest, 1));
    }

    static float Share(float from, float to, float at) => Math.Clamp((at - from) / (to - from), 0, 1);
}
