/*
 * Animates the result of one program: the rank circle fills and the coins count up side by side,
 * then a tap may close the dialog. Initialize sets the starting values, AppearAsync moves the
 * dialog in, and PlayAnimation counts to the final values, so they have to run in that order. The
 * model's rank progresses are played one after the other, with a rank-up celebration between two
 * of them where the circle fills up.
 */
using System.Globalization;

namespace Vemlo;

[TemplatePath("UI/Templates/TrainingResultDialogView")]
public sealed class TrainingResultDialogView : DialogView
{
    const float CountUpInterval = .05f;
    /// <summary>
    /// Divisors for the step size, not exact numbers of steps; CountUp rounds the size down and may
    /// need more.
    /// </summary>
    const int RankCountUpSteps = 20, CoinCountUpSteps = 4;

    [Authored] Animator _animator = null!;
    /// <summary>Covers the screen as soon as a tap may close the dialog.</summary>
    [Authored] ButtonView _closeTrigger = null!;
    [Authored] Text _rank = null!;
    [Authored] Image _rankCircle = null!;
    [Authored] Text _rankCurrentPoint = null!;
    [Authored] Text _rankNextRankPoint = null!;
    [Authored] Text _muscleCoinValue = null!;
    [Authored] MuscleRankUpAnimationView _muscleRankUpAnimationView = null!;
    [Authored] TrainingProgramStepsView _steps = null!;

    static class AnimationName
    {
        public const string Appear1 = "ProgramStepClearDialog_appear_1", Appear2 = "ProgramStepClearDialog_appear_2",
            Appear3 = "ProgramStepClearDialog_appear_3", Close = "ProgramStepClearDialog_close";
    }

    /// <summary>
    /// After a tap has passed, others are dropped for a second, so a quick double tap closes only
    /// once.
    /// </summary>
    public Observable<Unit> CloseEvent => _closeTrigger.OnPointerDownObservable.ThrottleFirst(TimeSpan.FromSeconds(1));

    public void Initialize(TrainingProgramResultModel resultModel)
    {
        Initialize();
        // The trigger stays off until PlayAnimation has finished, so a tap can't cut the count-up
        // short.
        _closeTrigger.Object.Active = _muscleRankUpAnimationView.Object.Active = false;
        // Shows where the first progress begins, so that the circle doesn't jump when counting
        // starts. Without progresses the rank's texts stay as authored.
        if (resultModel.RankProgresses is [var first, ..])
        {
            _rank.Value = first.Rank.ToString(CultureInfo.InvariantCulture);
            UpdateRankValue(first.BeforeValue, first.RequiredValueForRankUp);
        }
        UpdateMuscleCoin(0);
        _muscleRankUpAnimationView.Initialize(resultModel);
        _steps.Initialize(resultModel.CurrentProgramNum, resultModel.TotalProgramCount, hideCurrentChecked: false);
    }

    /// <param name="nextRank">0 at the top, where the circle is full and nothing more is asked for.</param>
    void UpdateRankValue(int current, int nextRank)
    {
        _rankCurrentPoint.Value = current.ToString(CultureInfo.InvariantCulture);
        _rankNextRankPoint.Value = nextRank == 0 ? "" : string.Create(CultureInfo.InvariantCulture, $"/{nextRank}");
        // The cast keeps the fraction, so 30 of 120 fills .25 of the circle. The check for 0 also
        // avoids a division by zero.
        _rankCircle.FillAmount = nextRank == 0 ? 1 : (float)current / nextRank;
    }

    void UpdateMuscleCoin(int value) => _muscleCoinValue.Value = $"+{NumberFormatter.WithDelimiter(value)}枚";

    public override async Task AppearAsync()
    {
        Object.Active = true;
        // The third part of the entrance isn't played here but at the end of PlayAnimation.
        await AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Appear1);
        await AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Appear2);
    }

    public override async Task DisappearAsync()
    {
        await AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Close);
        // The dialog may have been destroyed while the animation ran, and its object must not be
        // touched then.
        if (IsAlive) Object.Active = false;
    }

    public async Task PlayAnimation(TrainingProgramResultModel resultModel, bool isHandsFreeMode)
    {
        _steps.PlayAnimation(skipAnimationEndFrame: false);
        try
        {
            await Task.WhenAll(PlayRankProgressAnimation(resultModel, isHandsFreeMode), PlayMuscleCoinAnimation(resultModel.GetMuscleCoinValue));
        }
        finally
        {
            // Runs even if an animation throws; otherwise the dialog would stay without a way to
            // tap it closed.
            _closeTrigger.Object.Active = true;
        }
        _animator.Play(AnimationName.Appear3);
    }

    /// <summary>Fills the circle; when it gets full, the new rank is celebrated before its own circle begins.</summary>
    async Task PlayRankProgressAnimation(TrainingProgramResultModel resultModel, bool isHandsFreeMode)
    {
        // A program that lifts the rank has two entries, such as 80 to 100 of 100 and then 0 to 20
        // of 120. At the top rank before equals after and required is 0, so nothing counts, no
        // sound plays and nothing is celebrated.
        foreach (var progress in resultModel.RankProgresses)
        {
            var (before, after, required) = (progress.BeforeValue, progress.AfterValue, progress.RequiredValueForRankUp);
            _rank.Value = progress.Rank.ToString(CultureInfo.InvariantCulture);
            if (before < after)
            {
                var sound = CommonSeManager.Instance.PlayCountUpEffect();
                await CountUp(before, after, RankCountUpSteps, value => UpdateRankValue(value, required));
                sound.Stop();
            }
            // CountUp stops short of its end, so the exact value is set here.
            UpdateRankValue(after, required);
            if (before < after && after == required) await _muscleRankUpAnimationView.PlayAsync(progress.Rank, isHandsFreeMode);
        }
    }

    async Task PlayMuscleCoinAnimation(int total)
    {
        await CountUp(0, total, CoinCountUpSteps, UpdateMuscleCoin);
        // Also covers a total of 0, which a full purse gives: the loop then shows nothing.
        UpdateMuscleCoin(total);
    }

    static async Task CountUp(int from, int to, int steps, Action<int> show)
    {
        // From 0 to 100 in 20 steps the size is 5, and 0, 5 and so on up to 95 are shown. A range
        // of 7 would give size 0 and never end, hence at least 1.
        int step = Math.Max((to - from) / steps, 1);
        for (int value = from; value < to; value += step)
        {
            show(value);
            await Frames.Delay(CountUpInterval);
        }
    }
}
