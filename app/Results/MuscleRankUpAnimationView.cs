using System.Globalization;

namespace Vemlo;

/// <summary>Lies over everything when the player has reached a new rank.</summary>
public sealed class MuscleRankUpAnimationView : View
{
    const float HandsFreePause = 1;

    [Authored] Animator _animator = null!;
    [Authored] Text _beforeRank = null!;
    [Authored] Text _afterRank = null!;
    [Authored] ButtonView _pointerDown = null!;
    [Authored] StringEventNotifier _stringEventNotifier = null!;
    [Authored] Image[] _cheering = null!;

    /// <summary>The companion is glad, and the program's instructor.</summary>
    public void Initialize(TrainingProgramResultModel resultModel)
    {
        var data = GameData.Instance;
        long?[] glad = [data.CurrentCharacter?.Id, data.TrainingMenu?.Programs.ElementAtOrDefault(resultModel.CurrentProgramNum - 1)?.CharacterId];
        for (int i = 0; i < glad.Length; i++)
        {
            _cheering[i].Object.Active = glad[i] != null && !glad[..i].Contains(glad[i]);
            if (glad[i] is { } id) _cheering[i].Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGlad(id));
        }
    }

    public async Task PlayAsync(long beforeRank, bool isHandsFreeMode)
    {
        _stringEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayRankUpUserSE().Forget());
        _beforeRank.Value = beforeRank.ToString(CultureInfo.InvariantCulture);
        _afterRank.Value = (beforeRank + 1).ToString(CultureInfo.InvariantCulture);
        Object.Active = true;
        await AnimatorExitNotifier.PlayAsync(_animator, "MuscleRankUpAnimation_appear");
        if (isHandsFreeMode) await Frames.Delay(HandsFreePause);
        else
        {
            await _pointerDown.OnPointerDownObservable.FirstAsync();
            CommonSeManager.Instance.PlayBackEffect();
        }
        await AnimatorExitNotifier.PlayAsync(_animator, "MuscleRankUpAnimation_close");
        if (IsAlive) Object.Active = false;
    }
}
