/*
 * Shows one instructor after another in a fitting room, with his name and a spoken greeting. Build
 * sets up the empty stage, the room and the keys, and then awaits the first Change. The arrows
 * only move an index; Change loads until the instructor shown is the one chosen. Once Show has
 * started the room, the room's state events drive the rest: Greet brings up the name and the
 * voice, and leaving a state hides the name.
 */
using DALU2;
using DALU2.Live.Character;
using Tavit.LipSync;
using AnimatorState = DALU2.Live.FittingRoomSceneManager.AnimatorState;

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
    Cue greeting = null!;
    Text name = null!;
    /// <summary>
    /// An index into motions, not an instructor's id.
    /// </summary>
    int who;
    bool isPaused, isChanging;

    public override async Task Build()
    {
        await OpenEmptyStage(LiveSceneType.TrainerSelect);
        motions = MasterDataManager.Instance.AvailableFittingRoomMotionAssets;
        // FindIndex gives -1 when the option is missing or matches no motion, and Max turns that
        // into the first one.
        who = Math.Max(0, motions.FindIndex(motion => $"{motion.Id}" == Option("--who")));
        room = new SceneObject("Fitting room").Add<FittingRoomSceneManager>();
        view = room.Object.Add<FittingRoomCameraController>();
        room.OnAnimatorStateEnter += Greet;
        // Greet sets the alpha to 0, and two units a second bring the name in within half a
        // second.
        room.OnAnimatorStateUpdate += _ => name.Color = name.Color.WithAlpha(Math.Min(name.Color.A + 2 * Time.Delta, 1));
        room.OnAnimatorStateExit += _ => name.Object.Active = false;
        name = new Template("""
            <Box fill="0"> <InterfaceLayer />
              <Text at="60,B130 500x80" fontSize="52" weight="900" align="0,0.5" paint="white" outline="6" outlinePaint="ink" />
            </Box>
            """, "name").Instantiate().Find<Text>()!;
        EachKey(Press);
        await Change();
    }

    /// <summary>One after the other: a choice that was made meanwhile comes next.</summary>
    async Task Change()
    {
        if (isChanging) return;
        isChanging = true;
        // Starting from -1 makes the first round run. now is set before the wait, so a key pressed
        // meanwhile makes the two differ and brings another round; of several presses only the
        // last choice is loaded.
        for (int now = -1; now != who;) await Show(motions[now = who]);
        isChanging = false;
    }

    async Task Show(FittingRoomMotionAsset motion)
    {
        // The room still uses the old setting while the new one loads, so it is disposed of only
        // after Initialize has taken the new one.
        var before = shown;
        shown = await FittingRoomPlaySetting.LoadAsync(
            new() { LiveCharacterAsset = MasterDataManager.Instance.FindLiveCharacterAsset((int)motion.LiveCostumeId)!, FittingRoomMotionAsset = motion });
        int id = shown.LiveCharacter.CharacterId;
        var lines = MasterManager.Instance.Database.VoiceTable.All;
        // Loaded before the room starts, because Greet plays it as soon as the greeting begins.
        // Each instructor needs a title line in the voice table.
        greeting = await LoadLine(lines.First(line => line.CharacterId == id && line.CategoryId == (int)VoiceCategory.Title).AudioPath!);
        name.Value = MasterDataManager.Instance.FindCharacterName(id)!;
        StageLooks.Instance.SetInstructor(id);
        isPaused = false;
        room.Initialize(shown, forceActualScale: true);
        before?.Dispose();
    }

    void Greet(AnimatorState state)
    {
        if (state != AnimatorState.Greeting) return;
        name.Object.Active = true;
        name.Color = name.Color.WithAlpha(0);
        // Looked up at each greeting, since the figure changes with the setting.
        var man = LiveCharacterManager.Instance.GetCharacterView(0)!.Object;
        var voice = man.Add<SoundSource>();
        voice.Player.Cue = greeting;
        var lips = AddLips<LipSyncher>(man, voice);
        lips.lipSyncTargetMap = Speaking(new LipSyncTargetMap(), "closed");
        lips.Initialize(man);
        voice.Player.Start();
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
        // Going left adds Count - 1 instead of taking 1 away, which keeps the remainder from being
        // negative: with 5 motions, 0 leads to 4.
        who = (who + (key == "Right" ? 1 : motions.Count - 1)) % motions.Count;
        Change().Forget();
    }
}
