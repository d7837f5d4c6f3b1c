namespace DALU2.Live;

/// <summary>Lets glass and heat on the stage read what lies behind them: a copy of the solid picture, made before anything transparent is drawn.</summary>
public sealed class LiveGrabPass : Component
{
    public enum ScaleType { Actual = 0, Half = 1, Quarter = 2 }

    static readonly PropertyId Grabbed = "_LiveGrabOpaqueTexture";

    [Authored] ScaleType _scaleType;

    readonly CommandList commands = new("LiveGrabPass");
    RenderTexture? copy;
    Camera? camera;

    static (int Width, int Height) Scaled((int Width, int Height) size, ScaleType scale) => scale switch
    {
        ScaleType.Actual => size,
        ScaleType.Half => (size.Width / 2, size.Height / 2),
        ScaleType.Quarter => (size.Width / 4, size.Height / 4),
        _ => throw new ArgumentOutOfRangeException(nameof(scale), scale, "There is no such scale."),
    };

    void UpdateResolution((int Width, int Height) resolution)
    {
        if (resolution.Width < 1) return;
        var (width, height) = Scaled(resolution, _scaleType);
        if (copy == null)
        {
            copy = new(width, height) { Name = "_grabTexture" };
            commands.Copy(CommandTexture.CameraTarget, copy);
        }
        else copy.Resize(width, height);
        Shader.Globals.Set(Grabbed, copy);
        Attach();
    }

    void Attach()
    {
        camera.Alive()?.Detach(HookPoint.AfterOpaque, commands);
        camera = IsActive && copy != null ? LiveMainCameraEffect.Instance?.OpaqueCamera : null;
        camera?.Attach(HookPoint.AfterOpaque, commands);
    }

    protected override void OnEnabled()
    {
        if (LiveMainCameraEffect.Instance is not { } main) return;
        main.ResolutionUpdateEvent += UpdateResolution;
        if (main.Initialized) UpdateResolution(main.Resolution);
    }

    protected override void OnDisabled()
    {
        if (LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.ResolutionUpdateEvent -= UpdateResolution;
        Attach();
    }

    protected override void OnDestroyed() => copy?.Dispose();
}

/// <summary>Bound to a <see cref="LiveGrabPass"/>.</summary>
public sealed class LiveGrabPassTimelineTrack : Track<LiveGrabPass>
{
    protected override void Release(LiveGrabPass target) => target.Enabled = true;
}

public sealed class LiveGrabPassTimelineClip : TellingClip<LiveGrabPass>
{
    [Authored] public bool Enabled = true;

    protected override void Tell(LiveGrabPass target, in TimelineFrame frame) => target.Enabled = Enabled;
}
