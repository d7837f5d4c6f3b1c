namespace DALU2.Live.Character;

/// <summary>
/// The performers of one branch of the show, by their places in it. The main branch has them in their order; a section of the song may
/// have them in another, and not all of them.
/// </summary>
public sealed class CharacterManager(TimelineBranch.TypeEnum type, LiveDanceTemplate danceTemplate)
{
    static LiveCharacterManager Performers => LiveCharacterManager.Instance;

    static List<int> Positions => Performers.LiveSppPositions;

    bool HasOwnPlaces => type == TimelineBranch.TypeEnum.SPP;

    public int CharactersCount => HasOwnPlaces ? Positions.Count : Performers.MvCharactersCount;

    public CharacterView? GetCharacterView(int index)
    {
        if (!HasOwnPlaces) return index < Performers.MvCharactersCount ? Performers.GetCharacterView(index) : null;
        return index >= 0 && index < Positions.Count ? Performers.GetCharacterView(Positions[index]) : null;
    }

    bool IsActiveCharacter(int allCharacterIndex) =>
        HasOwnPlaces ? Positions.Contains(allCharacterIndex) : allCharacterIndex < Performers.MvCharactersCount;

    public void RemoveRootPositionMovementOneFrame()
    {
        for (int i = 0; i < CharactersCount; i++) GetCharacterView(i)?.Rig.RemoveRootPositionMovementOneFrame();
    }

    public void PauseSpring(bool paused)
    {
        for (int i = 0; i < CharactersCount; i++)
            if (GetCharacterView(i) is { } view) view.Rig.IsPaused = paused;
    }

    /// <summary>Lets what swings on them come to rest at once.</summary>
    public void WarmupSpring(bool resetToAnimation, int updateDynamicsIterationCount)
    {
        for (int i = 0; i < CharactersCount; i++) GetCharacterView(i)?.Rig.WarmUp(resetToAnimation, updateDynamicsIterationCount);
    }

    /// <summary>In slow motion hair and clothes are slow too.</summary>
    public void SetSpringSpeed(float speed)
    {
        for (int i = 0; i < CharactersCount; i++)
            if (GetCharacterView(i) is { } view) view.Rig.Speed = speed;
    }

    /// <summary>
    /// Brings the branch's performers on, at rest in their new pose and without what the one before left in their faces, and takes all others
    /// off.
    /// </summary>
    public void SwitchCharacters()
    {
        for (int i = 0; i < Math.Min(CharactersCount, danceTemplate.eyeLookDatas.Length); i++)
            GetCharacterView(i)?.SetEyeLookData(danceTemplate.eyeLookDatas[i]);
        for (int i = 0; i < Performers.AllCharactersCount; i++)
        {
            if (Performers.GetCharacterView(i) is not { } view) continue;
            view.Hidden = !IsActiveCharacter(i);
            view.Rig.IsPaused = view.Hidden;
            if (view.Hidden) continue;
            view.ResetLookAtTarget();
            FacialUtilities.ResetFacial(view.CharacterRoot.Object);
            view.Rig.Reset();
        }
        SetSpringSpeed(1);
        Performers.DisableCharacterIKAndLookAt();
    }
}
