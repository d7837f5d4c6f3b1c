namespace DALU2.Live.Character;

/// <summary>Its clips say where a <see cref="CharacterIK"/> reaches. Between them the limb does what the animation wants.</summary>
public abstract class LimbTrack() : Track<CharacterIK>("Character IK")
{
    /// <summary>Others count only while it says nothing.</summary>
    [Authored] public bool MainSettingTrack = true;

    public override bool BlendsClips => true;

    protected override MixerBehaviour CreateMixer() => new Mixer(this);

    sealed class Mixer(LimbTrack track) : MixerBehaviour
    {
        CharacterIK? led;

        protected override void OnFrame(in TimelineFrame frame)
        {
            if (!LiveApplication.Initialized || frame.Target is not CharacterIK limb) return;
            if (limb.IsEnabled && limb.Leader != this && !track.MainSettingTrack) return;
            bool isAsked = false;
            foreach (var input in Inputs)
            {
                if (input.Weight <= 0) continue;
                if (!isAsked) limb.BeginWishes(this);
                isAsked |= ((LimbClip)input.Clip.Asset).Ask(limb, input.Weight);
            }
            if (limb.Leader == this) limb.IsEnabled = isAsked;
            led = limb;
        }

        protected override void OnDestroyed()
        {
            if (led.Alive() is { } limb && limb.Leader == this) limb.IsEnabled = false;
        }
    }
}

public abstract class LimbClip : ClipAsset
{
    /// <summary>The mixer does the work.</summary>
    protected override ClipBehaviour? CreateBehaviour() => null;

    protected override bool IsMeantFor(object? target) => LiveApplication.Initialized && target is CharacterIK limb && IsMeant(limb);

    protected abstract bool IsMeant(CharacterIK limb);

    /// <returns>False when the limb can't do it.</returns>
    internal abstract bool Ask(CharacterIK limb, float weight);
}

/// <summary>For settings that leave everything to the clip.</summary>
public sealed class CharacterIKTimelineTrack : LimbTrack;

public sealed class CharacterIKTimelineClip : LimbClip
{
    [Authored] public CharacterIKSettingV2.Setting Setting = new();

    protected override bool IsMeant(CharacterIK limb) =>
        Setting.Enabled && Setting.Matches(LiveTimelineManager.Instance.CurrentTimelineBranch!.CharacterManager, limb.CharacterIndex);

    internal override bool Ask(CharacterIK limb, float weight) => limb.SetSettingV2(weight, Setting);
}

/// <summary>For settings that know everything themselves.</summary>
public sealed class LiveCharacterIKTimelineTrack : LimbTrack;

public sealed class LiveCharacterIKTimelineClip : LimbClip
{
    [Authored] public bool IsEnabled;
    /// <summary>Which of the limb's settings it means.</summary>
    [Authored] public int CharacterIKSettingIndex;
    /// <summary>The limb keeps its bend and only swings about its root.</summary>
    [Authored] public bool RootRotationOnly;
    /// <summary>How far the limb stretches, against its length: below 1 elbow or knee stay bent.</summary>
    [Authored] public float MaxTargetDistanceScale = 1;
    [Authored] public bool ApplyTargetRotation = true;
    [Authored] public float TargetRotationWeight = 1, HintWeight, Weight = 1;
    /// <summary>The limb carries one of its owner's props.</summary>
    [Authored] public bool ApplyToProp;
    [Authored] public int PropIndex;

    protected override bool IsMeant(CharacterIK limb) => IsEnabled;

    internal override bool Ask(CharacterIK limb, float weight) => limb.SetSetting(weight, this);
}
