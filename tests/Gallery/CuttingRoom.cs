/*
 * Plays a rehearsal to its song, cut into shots, with the song's clock leading everything. Build
 * loads the cut list, the dance template and its motions once, starts the music, then registers a
 * key handler, a callback for each frame and a step after the show. These three share the captured
 * locals take, share and isOther. Each frame finds the shot for Seconds and poses the dancer; Film
 * then sets the camera from the same take and share. Keys only flip the camera or move the song;
 * the next frame does the rest.
 */
using Content;
using Content.Cast;
using DALU2;
using Tavit.Utility.Sorting;

namespace Gallery;

/// <summary>
/// Cut lists from "content/shows/cuts": which part of an instructor's rehearsal each shot shows, and when it comes in the song. It begins with the newest
/// cut, or with "--cut RocketSolo". Space changes to the other cameras, the arrows lead from shot to shot. Whatever is changed in the list or in
/// "cameras.txt" is seen as soon as it's saved.
/// </summary>
public sealed class CuttingRoom : StageExhibit
{
    public override string About => "A rehearsal, cut to a song from a list of shots.";

    const string Folder = "content/shows/cuts";
    /// <summary>For how long each motion of a rehearsal lasts: a beat is a second there.</summary>
    const float Motion = 8;

    MusicGameBgmHandler? music;
    float offset;

    /// <summary>
    /// Stays 0 until the music has started. The clip's offset is added so that the result can be
    /// compared with the start times in the cut list.
    /// </summary>
    public override double Seconds => music is { IsStarted: true } ? music.GetSongTime() + offset : 0;

    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        var cuts = DatedItem.ReadDanceDateMap(Repository.PathOf($"{Folder}/dates.csv")).Values.Order().ToList();
        // FindIndex gives -1 for a missing or unknown title; Max turns that into 0, the first cut
        // in order.
        int shown = Math.Max(0, cuts.FindIndex(cut => cut.Title == Option("--cut")));
        string path = Repository.PathOf($"{Folder}/{cuts[shown].Title}");
        var cut = new CutList(path + ".txt", Repository.PathOf($"{Folder}/cameras.txt"));
        var dance = Markup.Read<DanceTemplate>(FileUtil.ReadAllText(path + "Template.xml"), cuts[shown].Title);
        string name = DanceTimelineNames.CharacterAndCostumeName.BuildFromTrackName(dance.characterBindings[0].track).CharacterName;
        int who = InstructorText.Read(Repository.PathOf($"content/cast/{name}.txt")).Id;
        var stage = await OpenStage(who, $"motions/{dance.characterBindings[0].defaultAsset}", LiveSceneType.Training);
        // The song's number is the last part of the audio clip's name, so that part must be a
        // whole number or int.Parse throws.
        stage.PlayShow(int.Parse(Path.GetFileName(cut.Data.audioClips[0].name)));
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
        music = new(new AudioEntity(cut.Data.audioClips[0].name, isRemoteResource: true, useSwb: true));
        await music.LoadAudioAsync(0);
        music.StartGame();
        offset = cut.Data.audioClips[0].OffsetTime;

        // Filled before the key handler exists, so that an arrow pressed before the first frame
        // already has a shot to start from.
        var (take, share) = cut.At(0, isOther);
        EachKey(key =>
        {
            isOther ^= key == "Space";
            if (key is not ("Left" or "Right")) return;
            // The way from this moment to the start of the neighbouring shot. In a shot that
            // starts at 10 and lasts 4, share .5 means 12; a next shot at 14 gives 14 - 10 - 2 = 2
            // seconds. As a difference it can be added to the song's time without minding the
            // offset.
            double way = cut.Beside(take, isOther, key == "Left" ? -1 : 1).TimelineStartTime - take.Shot.TimelineStartTime - share * take.Shot.TimelineDuration;
            music.ForceAdjustTime(Math.Max(0, music.GetSongTime() + (float)way)).Forget();
        });
        EachFrame(() =>
        {
            // Comes before At, so that a saved change already counts in this frame.
            cut.Renew();
            stage.SetSongTime((float)Seconds);
            (take, share) = cut.At(Seconds, isOther);
            var shot = take.Shot;
            // Frames become seconds of the rehearsal: halfway from frame 300 to 420 at 30 a second
            // is 360 / 30 = 12. With 8 seconds for each motion, that is motion 1 at second 4.
            float rehearsal = float.Lerp(shot.startFrame, shot.endFrame, share) / shot.frameRate;

            var clip = motions[(int)(rehearsal / Motion) % motions.Count];
            // The .2 is passed only if the motion changes within one shot; at a cut, and in the
            // first frame, it is 0.
            if (clip != before.Clip) animator.Play(clip, shot.name == before.Shot ? .2f : 0);
            // The animator mustn't run by itself: its time is written in every frame, so the pose
            // follows the song through jumps too.
            animator.Speed = 0;
            animator.Current!.Time = rehearsal % Motion;
            if (shot.name != before.Shot) title.Value = $"{dance.displayName}  {cuts[shown].GetDateString()}  {shot.name}";
            before = (clip, shot.name);
        });
        AfterShow(() => Film(take.Camera, share, dance.authoringCameraAperture!));
    }

    static void Film(CutList.Camera shot, float share, AuthoringCameraAperture film)
    {
        var camera = LiveApplication.Instance.MainCamera;
        var place = Vector3.Lerp(shot.From, shot.To, share);
        camera.Transform.SetPlace(place, Turn.Look(shot.Target - place));
        var sensor = film.ComputeCameraSensorSize(Size.Width, Size.Height);
        // The angle that a lens sees: twice the arctangent of half the sensor's height over the
        // focal length. A height of 24 and a lens of 50 give 2 * atan(.24), about 27 degrees.
        camera.FieldOfView = 2 * float.RadiansToDegrees(MathF.Atan(sensor.Y / 2 / shot.Lens));
    }
}
