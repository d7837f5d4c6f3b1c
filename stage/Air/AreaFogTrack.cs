namespace DALU2.Live;

/// <summary>Bound to a <see cref="LiveAreaFogMeshView"/>. The fog drifts as long as the timeline plays, also between clips.</summary>
public sealed class LiveAreaFogSettingTimelineTrack() : Track<LiveAreaFogMeshView>("Area Fog")
{
    protected override MixerBehaviour CreateMixer() => new Mixer();

    sealed class Mixer : MixerBehaviour
    {
        LiveAreaFogSettingTimelineClip? previous;

        protected override void OnFrame(in TimelineFrame frame)
        {
            if (frame.Target is not LiveAreaFogMeshView fog) return;
            foreach (var input in Inputs)
            {
                if (input.Weight <= 0) continue;
                var clip = (LiveAreaFogSettingTimelineClip)input.Clip.Asset;
                if (clip != previous) fog.InitializeUvOffsets(clip.TopViewInitialUvOffset, clip.SideViewInitialUvOffset);
                previous = clip;
                break;
            }
            fog.ProcessFrame(frame.Delta);
        }
    }
}

public sealed class LiveAreaFogSettingTimelineClip : TellingClip<LiveAreaFogMeshView>
{
    [Authored] public Vector2 SideViewInitialUvOffset, SideViewFlowVelocity = new(.5f, -.25f);
    [Authored] public float SideViewSoftness = 4;
    [Authored] public bool OverrideSideViewUvScale;
    [Authored] public float SideViewUvScale = 1;
    [Authored] public bool OverrideSideViewMotionParallax;
    [Authored] public Vector2 SideViewMotionParallax;
    [Authored] public bool SideViewZTestEnabled, IsTopViewEnabled;
    [Authored] public Vector2 TopViewInitialUvOffset, TopViewFlowVelocity = new(0, .5f);
    [Authored] public bool AutomaticMix = true;
    [Authored] public float TopRate;
    [Authored] public HoleSetting[] HoleSettings = [new() { IsEnabled = true, Scale = new(2) }, new(), new(), new()];
    [Authored] public float BlendRate = 1;

    protected override void Tell(LiveAreaFogMeshView fog, in TimelineFrame frame)
    {
        (fog.BlendRate, fog.IsTopViewEnabled, fog.SideViewSoftness) = (BlendRate, IsTopViewEnabled, SideViewSoftness);
        (fog.TopViewFlowVelocity, fog.SideViewFlowVelocity) = (TopViewFlowVelocity, SideViewFlowVelocity);
        fog.SetMix(AutomaticMix, TopRate);
        fog.SetSideViewUvScale(OverrideSideViewUvScale, SideViewUvScale);
        fog.SetSideViewMotionParallax(OverrideSideViewMotionParallax, SideViewMotionParallax);
        fog.SetSideViewZTest(SideViewZTestEnabled);
        fog.SetHoleSettings(HoleSettings);
    }
}
