using System.Globalization;

namespace Vemlo;

/// <summary>One program of the day in a row of all: done, still to come, or the current one.</summary>
public sealed class TrainingResultDialogProgramStepView : View
{
    const string LockedAnimationName = "prgram_step_locked", UnlockedAnimationName = "prgram_step_unlocked", CurrentAnimationName = "prgram_step_current";

    [Authored] SceneObject _locked = null!, _unlocked = null!, _current = null!;
    /// <summary>On the current program, when it has been done.</summary>
    [Authored] SceneObject _currentChecked = null!;
    [Authored] Text[] _numTexts = [];
    [Authored] Animator _animator = null!;
    string state = LockedAnimationName;

    public void Initialize(int num, int currentNum, bool hideCurrentChecked)
    {
        state = num < currentNum ? UnlockedAnimationName : num > currentNum ? LockedAnimationName : CurrentAnimationName;
        // Its movement turns the player's next step into the current one.
        _current.Active = num == currentNum && num == 1;
        _unlocked.Active = num < currentNum;
        _locked.Active = !_current.Active && !_unlocked.Active;
        _currentChecked.Active = !hideCurrentChecked;
        foreach (var text in _numTexts) text.Value = num.ToString(CultureInfo.InvariantCulture);
    }

    /// <param name="skipAnimationEndFrame">Shows at once how it ends.</param>
    public void PlayAnimation(bool skipAnimationEndFrame) => _animator.Play(state, skipAnimationEndFrame ? 1 : 0);
}
