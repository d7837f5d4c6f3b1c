using DALU2.Live;

namespace Vemlo;

/// <remarks>What the companion says today; a touch brings another line of the same day.</remarks>
public sealed partial class HomePresenter
{
    TalkVoiceHandler? voiceHandler;
    long currentHomeTalkId;
    /// <summary>Nothing but this line is said.</summary>
    bool isHomeTalkFixed;

    HomeTalk CurrentHomeTalk => MasterManager.Instance.Database.HomeTalkTable.FindById(currentHomeTalkId);

    /// <summary>All lines that this visit can need, those that start a training included.</summary>
    static List<HomeTalk> GetHomeTalksByCharacterAndDay()
    {
        int day = GameDataUtil.GetTrainingDayCountForHome();
        return
        [
            .. MasterManager.Instance.Database.HomeTalkTable.FindByCharacterId(GameData.Instance.CurrentCharacter!.Id)
                .Where(line => line.IsTrainingStart || (line.StartDay <= day && day <= line.EndDay)),
        ];
    }

    /// <summary>What can be said next.</summary>
    List<HomeTalk> GetCurrentHomeTalks() =>
        [.. GetHomeTalksByCharacterAndDay().Where(line => !line.IsTrainingStart && line.Id != currentHomeTalkId)];

    void FixHomeTalk(long line)
    {
        (currentHomeTalkId, isHomeTalkFixed) = (line, true);
        var data = GameData.Instance;
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All.First(trainer => trainer.CharacterId == CurrentHomeTalk.CharacterId));
        data.Save();
    }

    /// <summary>Never the same line twice in a row, unless it is the day's only one.</summary>
    void ChangeHomeTalk()
    {
        if (isHomeTalkFixed) return;
        var others = GetCurrentHomeTalks();
        if (others.Count > 0) currentHomeTalkId = others[Chance.Between(0, others.Count - 1)].Id;
        else if (currentHomeTalkId == 0) throw new InvalidOperationException("The companion has nothing to say today.");
    }

    void PlayHomeTalk()
    {
        var line = CurrentHomeTalk;
        voiceHandler!.Play(line.AudioPath);
        view.SetTalk(line.Speaker ?? "", line.Message ?? "");
        PlayTalkAnimation(line.Motion, null).Forget();
    }

    async Task LoadAssetsAsync()
    {
        voiceHandler?.Dispose();
        voiceHandler = new(GetHomeTalksByCharacterAndDay().Append(CurrentHomeTalk).Select(line => line.AudioPath), Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
    }

    void SetupTouchCharacter()
    {
        LiveApplication.Instance.MainCamera.Object.GetOrAdd<PointerRaycaster>().EventMask = Layers.Mask(Layers.Character);
        var instructor = Stage.CurrentCharacterAnimator!.Object;
        var body = instructor.GetOrAdd<CapsuleCollider>();
        (body.Center, body.Height) = (Vector3.UnitY, 2);
        SubscribeEventToTask(instructor.GetOrAdd<PointerTrigger>().PointerDownEvent, _ => OnTouchCharacter());
    }

    Task OnTouchCharacter()
    {
        // The companion always finishes a line.
        if (isOnTheWayToTraining || voiceHandler?.IsPlaying != false) return Task.CompletedTask;
        if (isHomeTalkFixed) return LeaveFor(PresenterLocator.OfType<DebugScenePresenter>());
        ChangeHomeTalk();
        PlayHomeTalk();
        return Task.CompletedTask;
    }
}
