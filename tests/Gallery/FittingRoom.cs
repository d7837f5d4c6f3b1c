using DALU2;
using DALU2.Live;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// Any instructor from all sides: drag to go round him and to look higher or lower, turn the wheel to come nearer. The arrows lead to the next ones,
/// Space stops him, Up and Down turn the picture for a screen that stands upright. "--who 51" begins with that one.
/// </summary>
public sealed class FittingRoom : StageExhibit
{
    public override string About => "Any instructor from all sides, with his greeting and his pose.";

    List<FittingRoomMotionAsset> motions = [];
    FittingRoomSceneManager room = null!;
    FittingRoomCameraController view = null!;
    FittingRoomPlaySetting? shown;
    int who;
    bool isPaused;

    public override async Task Build()
    {
        await OpenEmptyStage(LiveSceneType.TrainerSelect);
        motions = MasterDataManager.Instance.AvailableFittingRoomMotionAssets;
        who = Math.Max(0, motions.FindIndex(motion => $"{motion.Id}" == Option("--who")));
        room = new SceneObject("Fitting room").Add<FittingRoomSceneManager>();
        view = room.Object.Add<FittingRoomCameraController>();
        EachKey(Press);
        await Show();
    }

    async Task Show()
    {
        var motion = motions[who];
        var before = shown;
        shown = await FittingRoomPlaySetting.LoadAsync(MasterDataManager.Instance.FindLiveCharacterAsset((int)motion.LiveCostumeId)!, motion);
        StageLooks.Instance.SetInstructor(shown.LiveCharacter.CharacterId);
        room.Initialize(shown, forceActualScale: true);
        before?.Dispose();
    }

    void Press(string key)
    {
        if (key == "Space")
        {
            isPaused = !isPaused;
            if (isPaused) room.Pause(); else room.Play();
        }
        if (key == "Up") view.RotateCameraPortrait();
        if (key == "Down") view.RotateCameraLandscape();
        if (key is not ("Left" or "Right")) return;
        who = (who + (key == "Right" ? 1 : motions.Count - 1)) % motions.Count;
        Show().Forget();
    }
}
