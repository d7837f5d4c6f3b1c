namespace DALU2.Live.Character;

/// <summary>Its clips say what a performer looks at, until the next one says otherwise.</summary>
public sealed class CharacterLookAtTimelineTrack() : Track<CharacterLookAt>("Character LookAt");

public sealed class CharacterLookAtTimelineClip : TellingClip<CharacterLookAt>
{
    [Authored] public bool IsEnabled;
    /// <summary>Which of his settings counts.</summary>
    [Authored] public int CharacterLookAtSettingIndex;
    [Authored] public CharacterLookAt.HeadAngleTypeEnum HeadAngleType = CharacterLookAt.HeadAngleTypeEnum.CharacterScale;
    /// <summary>Degrees.</summary>
    [Authored] public float HeadUpAngleLimit = 15, HeadDownAngleLimit = 10;
    /// <summary>Degrees for each tenth of difference.</summary>
    [Authored] public float HeadAngleIfSmaller = 15, HeadAngleIfLarger = 10;
    [Authored] public float HeadJointWeight = .5f, HeadWeight = 1;
    [Authored] public float EyeWeightX, EyeWeightY = 1, EyeWeight;

    protected override void Tell(CharacterLookAt target, in TimelineFrame frame)
    {
        target.IsEnabled = IsEnabled;
        if (!IsEnabled) return;
        (target.CharacterLookAtSettingIndex, target.HeadAngleType) = (CharacterLookAtSettingIndex, HeadAngleType);
        (target.HeadUpAngleLimit, target.HeadDownAngleLimit) = (HeadUpAngleLimit, HeadDownAngleLimit);
        (target.HeadAngleIfSmaller, target.HeadAngleIfLarger) = (HeadAngleIfSmaller, HeadAngleIfLarger);
        (target.HeadJointWeight, target.HeadWeight) = (HeadJointWeight, HeadWeight);
        (target.EyeWeightX, target.EyeWeightY, target.EyeWeight) = (EyeWeightX, EyeWeightY, EyeWeight);
    }
}
