using Content;
using Content.Cast;
using DALU2;
using DALU2.Live;
using DaluFramework;
using Engine;
using Tavit;
using Tavit.Utility.Sorting;
using Vemlo;

namespace Gallery;

/// <summary>
/// Cut lists from "content/shows/cuts": which part of an instructor's rehearsal each shot shows, and when it comes in the song. It begins with the newest
/// cut, or with "--cut RocketSolo". Space changes to the other cameras, the arrows lead from shot to shot. Whatever is changed in the list is seen as soon
/// as it's saved.
/// </summary>
public sealed class CuttingRoom : StageExhibit
{
    public override string About => "A rehearsal, cut to a song from a list of shots.";

    const string Folder = "content/shows/cuts";
    /// <summary>For how long each motion of a rehearsal lasts: a beat is a second there.</summary>
    const float Motion = 8;

    /// <summary>Where the camera stands and what it looks at when a shot begins and ends; its lens in millimetres.</summary>
    static readonly Dictionary<string, (Vector3 From, Vector3 To, Vector3 Target, float Lens)> Cameras = new()
    {
        ["wide"] = (new(-1.2f, 1.1f, 5.6f), new(1.2f, 1.3f, 5.2f), new(0, .95f, 0), 40),
        ["front"] = (new(0, 1, 4.4f), new(0, 1.1f, 3.7f), new(0, 1, 0), 40),
        ["close"] = (new(.6f, 1.6f, 2.2f), new(-.3f, 1.55f, 2.1f), new(0, 1.45f, 0), 50),
        ["side"] = (new(3.4f, 1.2f, 1.6f), new(2.6f, 1.1f, 2.8f), new(0, 1, 0), 38),
        ["feet"] = (new(-.9f, .3f, 1.7f), new(.7f, .25f, 1.8f), new(0, .3f, 0), 36),
        ["low"] = (new(.8f, .15f, 2.4f), new(-.6f, .2f, 2.6f), new(0, 1.15f, 0), 24),
        ["high"] = (new(-1.4f, 3.2f, 2.8f), new(1, 2.9f, 3), new(0, .9f, 0), 32),
    };

    MusicGameBgmHandler? music;
    float offset;

    public override double Seconds => music is { IsStarted: true } ? music.GetSongTime() + offset : 0;

    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        var cuts = DatedItem.ReadDanceDateMap(Repository.PathOf($"{Folder}/dates.csv")).Values.Order().ToList();
        int shown = Math.Max(0, cuts.FindIndex(cut => cut.Title == Option("--cut")));
        string list = Repository.PathOf($"{Folder}/{cuts[shown].Title}.txt"), template = Repository.PathOf($"{Folder}/{cuts[shown].Title}Template.xml");
        var saved = File.GetLastWriteTimeUtc(list);
        var cut = Read(list) ?? throw new InvalidDataException($"\"{list}\" has no shots.");
        var dance = Markup.Read<DanceTemplate>(FileUtil.ReadAllText(template), cuts[shown].Title);
        string name = DanceTimelineNames.CharacterAndCostumeName.BuildFromTrackName(dance.characterBindings[0].track).CharacterName;
        int who = InstructorText.Read(Repository.PathOf($"content/cast/{name}.txt")).Id;
        var stage = await OpenStage(who, $"motions/{dance.characterBindings[0].defaultAsset}", LiveSceneType.Training);
        stage.PlayShow(int.Parse(Path.GetFileName(cut.audioClips[0].name)));
        var animator = stage.CurrentCharacterAnimator!;
        var motions = new List<AnimationClip>();
        foreach (var binding in dance.characterBindings) motions.Add(await Load<AnimationClip>($"motions/{binding.defaultAsset}"));

        var title = new Template("""
            <Box fill="0"> <InterfaceLayer />
              <Image at="20,20 620x64" sprite="sheet"> <Text fill="24,0,24,0" fontSize="24" weight="900" align="0,0.5" /> </Image>
              <Text at="44,92 600x30" text="← →　ショット　　Space　カメラ" fontSize="18" weight="900" paint="white" />
            </Box>
            """, "cutting room").Instantiate().Find<Text>()!;
        bool isOther = false;
        (AnimationClip? Clip, string Shot) before = default;
        music = new(new AudioEntity(cut.audioClips[0].name, isRemoteResource: true, useSwb: true));
        await music.LoadAudioAsync(0);
        music.StartGame();
        offset = cut.audioClips[0].OffsetTime;

        SequencerData.CameraShot shot = cut.cameraShots[0];
        float share = 0;
        SequencerData.CameraShot[] Shots() => isOther && cut.subCameraGroups is [var other, ..] ? other.shots : cut.cameraShots;
        double Time() => Seconds % Shots()[^1].TimelineEndTime;
        EachKey(key =>
        {
            isOther ^= key == "Space";
            if (key == "Right") Jump(shot.TimelineEndTime);
            if (key == "Left") Jump(Shots().LastOrDefault(other => other.TimelineStartTime < shot.TimelineStartTime)?.TimelineStartTime ?? 0);

            void Jump(double time) => music.ForceAdjustTime(Math.Max(0, music.GetSongTime() + (float)(time - Time()))).Forget();
        });
        EachFrame(() =>
        {
            if (File.GetLastWriteTimeUtc(list) is var now && now != saved) (saved, cut) = (now, Read(list) ?? cut);
            stage.SetSongTime((float)Seconds);
            double time = Time();
            shot = Array.FindLast(Shots(), shot => shot.TimelineStartTime <= time) ?? Shots()[0];
            share = (float)((time - shot.TimelineStartTime) / shot.TimelineDuration);
            float rehearsal = float.Lerp(shot.startFrame, shot.endFrame, share) / shot.frameRate;

            var clip = motions[(int)(rehearsal / Motion) % motions.Count];
            if (clip != before.Clip) animator.Play(clip, shot.name == before.Shot ? .2f : 0);
            animator.Speed = 0;
            animator.Current!.Time = rehearsal % Motion;
            if (shot.name != before.Shot) title.Value = $"{dance.displayName}  {cuts[shown].GetDateString()}  {shot.name}";
            before = (clip, shot.name);
        });
        AfterShow(() => Film(Cameras[shot.name], share, dance.authoringCameraAperture!));
    }

    /// <returns>Null, after a line in the log, for a text without shots or with one that nobody can film.</returns>
    static SequencerData? Read(string list)
    {
        if (SequencerData.ParseFromSourceText(FileUtil.ReadAllText(list)) is not { cameraShots.Length: > 0 } cut) return null;
        foreach (var shot in cut.cameraShots.Concat(cut.subCameraGroups.SelectMany(group => group.shots)))
        {
            if (Cameras.ContainsKey(shot.name)) continue;
            Log.Error($"No camera is called \"{shot.name}\". There are: {string.Join(", ", Cameras.Keys)}.");
            return null;
        }
        // A camera that goes on filming moves evenly, however many lines its shot has.
        bool[] isNew = [.. cut.cameraShots.Select((shot, i) => i > 0 && shot.name != cut.cameraShots[i - 1].name)];
        cut.cameraShots = [.. SequencerData.CameraShot.CompactShots([.. cut.cameraShots], isNew)];
        return cut;
    }

    static void Film((Vector3 From, Vector3 To, Vector3 Target, float Lens) shot, float share, AuthoringCameraAperture film)
    {
        var camera = LiveApplication.Instance.MainCamera;
        var place = Vector3.Lerp(shot.From, shot.To, share);
        camera.Transform.SetPlace(place, Turn.Look(shot.Target - place));
        var sensor = film.ComputeCameraSensorSize(Size.Width, Size.Height);
        camera.FieldOfView = 2 * float.RadiansToDegrees(MathF.Atan(sensor.Y / 2 / shot.Lens));
    }
}
