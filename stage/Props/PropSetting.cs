namespace DALU2.Live;

/// <summary>How a prop is placed and scaled for performers of their own sizes, instead of just going with its owner.</summary>
public sealed class PropSetting : FollowSetting
{
    /// <summary>What takes the prop along.</summary>
    public enum PivotTypeEnum { None = 0, Character = 10, Prop = 20 }

    /// <summary>Otherwise it is only kept for later.</summary>
    [Authored] public bool Enabled;
    [Authored] public bool Hidden;
    [Authored] public PivotTypeEnum PivotType = PivotTypeEnum.Character;
    [Authored] public float ScaleWeight = 1;
    /// <summary>Whose sizes count; the owner's when there are none.</summary>
    [Authored] public float[] ScaleCharacterWeights = [];
    /// <summary>A point of the prop, seen from the bone that is its root.</summary>
    [Authored] public Vector3 PivotPosition;
    [Authored] public string RootBoneName = "";
}

/// <summary>Its clips give one prop a setting; outside of them the prop goes with its owner.</summary>
public sealed class PropTimelineTrack : Track
{
    /// <summary>In the order in which the props were given.</summary>
    [Authored] public int AllPropIndex;
    /// <summary>Others count only while it says nothing.</summary>
    [Authored] public bool MainSettingTrack = true;

    protected override MixerBehaviour CreateMixer() => new Mixer(this);

    sealed class Mixer(PropTimelineTrack track) : MixerBehaviour
    {
        PropView? led;
        PropSetting? own;

        protected override void OnFrame(in TimelineFrame frame)
        {
            if (!LiveApplication.Initialized || LiveTimelineManager.Instance.CurrentTimelineBranch is not { } branch) return;
            if (branch.PropManager.GetPropViewFromAll(track.AllPropIndex) is not { } view) return;
            if (!track.MainSettingTrack && view.Setting != null && view.Setting != own) return;
            view.Setting = null;
            foreach (var input in Inputs)
            {
                if (input.Weight <= 0) continue;
                var setting = ((PropTimelineClip)input.Clip.Asset).Setting;
                if (setting.Enabled && setting.Matches(branch.CharacterManager, view.Model.CharacterIndex)) view.Setting = setting;
            }
            (led, own) = (view, view.Setting);
        }

        protected override void OnDestroyed()
        {
            if (led.Alive() is { } view && view.Setting == own) view.Setting = null;
        }
    }
}

public sealed class PropTimelineClip : ClipAsset
{
    [Authored] public PropSetting Setting = new();

    protected override ClipBehaviour? CreateBehaviour() => null;
}
