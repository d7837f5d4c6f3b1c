using Tavit.LipSync;

namespace Gallery;

/// <summary>
/// "--who 51": the same line, again and again, by three mouths of one man. In the first vowels flow into each other, the second speaks in
/// another expression each time, the third forms every vowel large, small or not at all.
/// </summary>
public sealed class Mouths : StageExhibit
{
    public override string About => "One line, spoken by three kinds of mouths.";

    const float Pause = 1, ChangeTime = .4f;
    static readonly string[] Vowels = ["a", "i", "u", "e", "o"], Moods = ["idle", "smile", "troubled", "guts"];

    public override async Task Build()
    {
        int who = Number("--who", 51);
        string motion = $"folded_{who}_1";
        var stage = await OpenStage(who, $"motions/{motion}", LiveSceneType.Training);
        var men = await Gather((who, motion), (who, motion), (who, motion));
        foreach (var (i, man) in men.Index()) man.LocalPosition = new((i - 1) * .42f, 0, 0);
        stage.UpdateCameraState(new() { Position = new(0, 1.58f, 2.6f), LookAtPosition = new(0, 1.56f, 0), FieldOfView = 17 });

        var voice = new SceneObject("Voice").Add<SoundSource>();
        voice.Player.Cue = await LoadLecture(who);
        var flowing = AddLips<LipSyncher>(men[0].Object, voice);
        flowing.lipSyncTargetMap = Speaking(new LipSyncTargetMap(), "closed");
        flowing.Initialize(men[0].Object);
        var moody = AddLips<FacialLipSyncher>(men[1].Object, voice);
        moody.facialLipSyncMap = new()
        {
            defaultFacialName = Moods[0],
            facials = [.. Moods.Select(mood => Speaking(new FacialLipSyncMap.FacialLipSyncEntry
            {
                facialName = mood, eyebrowBlendShape = mood, eyeBlendShape = mood, blinkBlendShape = "blink",
            }, mood))],
        };
        moody.FindDefaultFacialRenderers(men[1].Object);
        var drawn = AddLips<ThresholdLipSyncher>(men[2].Object, voice);
        drawn.FindDefaultFacialRenderers(men[2].Object);
        drawn.blendShapeMap = LargeAndSmall(drawn.mouthRenderer!.Mesh!);

        int lines = 0, blink = moody.eyeRenderer!.IndexOfShape("blink");
        double silentSince = Time.Now;
        EachFrame(() =>
        {
            // The clip closes the eyeballs, so the lids go with it.
            moody.blinkWeight = moody.eyeRenderer.GetShape(blink);
            if (voice.Player.Status is PlayerStatus.Playing or PlayerStatus.Preparing) silentSince = Time.Now;
            if (Time.Now - silentSince < Pause) return;
            moody.BlendToFacial(Moods[lines++ % Moods.Length], ChangeTime);
            voice.Player.Start();
        });
    }

    /// <summary>Our faces know each vowel in one size; half of it is the small one.</summary>
    static ThresholdLipSyncMap LargeAndSmall(Mesh face)
    {
        face.BlendShapes = [.. face.BlendShapes, .. from vowel in Vowels
                                                    let large = face.BlendShapes[BlendShapeBlender.FindShape(face, vowel)]
                                                    select new BlendShape($"small {vowel}", large.Vertices, [.. large.Offsets.Select(way => way / 2)])];
        face.Changed();
        return new()
        {
            aLargeBlendShape = "a", iLargeBlendShape = "i", uLargeBlendShape = "u", eLargeBlendShape = "e", oLargeBlendShape = "o",
            aSmallBlendShape = "small a", iSmallBlendShape = "small i", uSmallBlendShape = "small u", eSmallBlendShape = "small e",
            oSmallBlendShape = "small o",
        };
    }
}
