using DALU2;
using Tests.Engine.Graphics;
using Vemlo;

namespace Tests.App.Stage;

/// <summary>The stage as it ships, with everything that belongs to it.</summary>
public sealed class RealStageTests : GraphicsTest
{
    static Task<LiveSceneView> Load()
    {
        Content.ShipBuilt();
        return LoadAtFullHour(static () => LiveSceneView.LoadAsync());
    }

    static Director Director => LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector(StageShow.DirectorName)!;

    /// <summary>Of the song that plays.</summary>
    static IReadOnlyList<TimelineClip> Sections => Director.Asset!.Find("Sections")!.Clips;

    static void Show(LiveSceneView stage, LiveSceneType scene)
    {
        StageLooks.Instance.Show((int)scene, isEvening: false);
        stage.UpdateCameraState(stage.GetCameraState(scene));
        Loop.Step();
    }

    /// <summary>From (0, 0) at the lower left to (1, 1).</summary>
    static Vector4 Pixel(Texture picture, float x, float y) =>
        ((RenderTexture)picture).ReadPixel((int)(picture.Width * x), (int)(picture.Height * (1 - y)));

    [Fact]
    public async Task It_stands_and_every_scene_has_its_light()
    {
        var complaints = new List<string>();
        Log.Written += complaints.Add;
        try
        {
            var stage = await Load();
            Show(stage, LiveSceneType.Home);
            var seen = new HashSet<Vector4>();
            foreach (var scene in Enum.GetValues<LiveSceneType>())
            {
                // The camera stays: from another place, the same light looks different, too.
                StageLooks.Instance.Show((int)scene, isEvening: false);
                Loop.Step();
                // The arch beside him.
                seen.Add(Pixel(stage.RenderTexture, .3f, .6f));
            }
            Assert.Empty(complaints);
            // Home, talk, show and choice; the others have the light of one of these.
            Assert.Equal(4, seen.Count);
        }
        finally
        {
            Log.Written -= complaints.Add;
        }
    }

    [Theory]
    [InlineData("small")]
    [InlineData("full")]
    public async Task Every_song_has_a_show_that_moves_what_it_names_and_leaves_nothing_behind(string pictures)
    {
        Preferences.Set("StagePicture", pictures);
        using var usual = R3.Disposable.Create(static () => Preferences.Delete("StagePicture"));
        List<string> complaints = [], left = [];
        Log.Written += complaints.Add;
        try
        {
            var stage = await Load();
            var quality = LiveApplication.Instance.QualitySetting;
            quality.Resolution = 72;
            LiveMainCameraEffect.Instance!.Initialize(quality);
            SeeRoundTheDay(stage);
            var before = SeeRoundTheDay(stage);
            foreach (long song in ShowTexts.Songs)
                foreach (bool isBrokenOff in new[] { true, false })
                {
                    Play(stage, song, isBrokenOff);
                    var after = SeeRoundTheDay(stage);
                    string show = $"{song}, {(isBrokenOff ? "broken off" : "at its end")}";
                    foreach (var (was, now) in before.Values.Zip(after.Values).Where(static pair => !pair.First.Equals(pair.Second)).Take(3))
                        left.Add($"{show}: {now} after {was.Value}");
                    for (int i = 0; i < before.Pictures.Length; i++)
                        if (Difference(before.Pictures[i], after.Pictures[i]) is > .5 and var difference)
                            left.Add($"{show}: {(i == 0 ? "home" : "a talk")} looks otherwise by {difference:0.0}");
                }
            Assert.True(left.Count == 0, string.Join('\n', left.Take(20)));
            Assert.Empty(complaints);
        }
        finally
        {
            Log.Written -= complaints.Add;
        }
    }

    /// <summary>A moment of its last chorus, and perhaps the last one of all.</summary>
    static void Play(LiveSceneView stage, long song, bool isBrokenOff)
    {
        See(stage, LiveSceneType.Training);
        using var show = stage.PlayShow(song);
        var timeline = Director.Asset!;
        Assert.All(timeline.OutputTracks.Skip(1), track => Assert.True(Director.GetBinding(track) != null, $"{song}: {track.Name}"));
        double chorus = (Sections.LastOrDefault(clip => clip.DisplayName is "chorus" or "drop") ?? Sections[^1]).Start;
        foreach (double time in isBrokenOff ? [chorus, chorus + .1] : new[] { chorus + .1, timeline.Duration - .05, timeline.Duration + 1 })
        {
            stage.SetSongTime((float)time);
            Loop.Step(0);
        }
    }

    /// <summary>Home and a talk, and what all that timelines lead is like.</summary>
    static (byte[][] Pictures, List<(string Name, object? Value)> Values) SeeRoundTheDay(LiveSceneView stage)
    {
        stage.SetSongTime(0);
        var pictures = new[] { LiveSceneType.Home, LiveSceneType.Talk }.Select(scene => See(stage, scene)).ToArray();
        var values = new List<(string, object?)>();
        foreach (var target in LiveTimelineManager.Instance.Object.FindAll<TimelineTarget>(inactive: true))
        {
            values.Add(($"{target} is there", target.Object.Active));
            AddValues(values, $"{target}", target);
        }
        return (pictures, values);
    }

    static byte[] See(LiveSceneView stage, LiveSceneType scene)
    {
        StageLooks.Instance.Show((int)scene, isEvening: false);
        stage.UpdateCameraState(stage.GetCameraState(scene));
        // What is drawn for the next frame is there in the second one.
        Loop.Step(0);
        Loop.Step(0);
        using var picture = stage.RenderTexture!.Read();
        return picture.Bytes;
    }

    /// <summary>On average, in steps of 255.</summary>
    static double Difference(byte[] one, byte[] other) => one.Zip(other).Average(pair => Math.Abs(pair.First - pair.Second));

    static void AddValues(List<(string, object?)> values, string name, object owner)
    {
        foreach (var member in AuthoredMember.Of(owner.GetType())) AddValue(values, $"{name}.{member.Name}", member.Get(owner));
    }

    static void AddValue(List<(string, object?)> values, string name, object? value)
    {
        if (value is System.Collections.IList list)
        {
            values.Add(($"{name}.Count", list.Count));
            foreach (object? item in list) AddValue(values, name, item);
        }
        else if (value is null or string or ValueType or IMortal or DataAsset || AuthoredMember.Of(value.GetType()).Length == 0)
            values.Add((name, value is Material material ? material.Name : value));
        else AddValues(values, name, value);
    }
    [Fact]
    public async Task The_stage_holds_its_breath_before_a_chorus_and_lights_up_with_its_first_beat()
    {
        var stage = await Load();
        Show(stage, LiveSceneType.Training);
        using var show = stage.PlayShow(17);
        double chorus = Sections.First(clip => clip.DisplayName == "chorus").Start;
        float before = ArchAt(-1.5), breath = ArchAt(-.05), hit = ArchAt(.05), after = ArchAt(1.2);
        Assert.True(breath < before * .7f && hit > after * 1.2f && after > before, $"{before}, {breath}, {hit}, {after}");

        // How bright it is on the whole.
        float ArchAt(double fromChorus)
        {
            stage.SetSongTime((float)(chorus + fromChorus));
            Loop.Step();
            return Enumerable.Range(0, 40).Select(i => Pixel(stage.RenderTexture!, .36f + .007f * i, .93f)).Sum(pixel => pixel.X + pixel.Y + pixel.Z);
        }
    }

    [Fact]
    public async Task The_whole_picture_flashes_at_most_once_in_a_bar()
    {
        // Light that comes and goes by a tenth of white is a flash to those who can't bear it; this keeps away from that.
        // No beat is a whole number of pictures.
        const float flash = .07f;
        const int bar = 20, picturesPerBeat = 5;
        var stage = await Load();
        var quality = LiveApplication.Instance.QualitySetting;
        quality.Resolution = 72;
        LiveMainCameraEffect.Instance!.Initialize(quality);
        Show(stage, LiveSceneType.Training);
        var flickering = new List<string>();
        foreach (var (song, starts) in ShowTexts.KindsOfLight())
        {
            using var show = stage.PlayShow(song);
            // The last chorus is the brightest.
            var chorus = Sections.LastOrDefault(clip => clip.DisplayName is "chorus" or "drop");
            foreach (float start in chorus == null ? starts : starts.Union([(float)chorus.Start]))
            {
                // From the breath before it into its second bar.
                float picture = 60 / picturesPerBeat / StageShow.Instance.Current!.Tempo;
                float[] light = [.. Enumerable.Range(-picturesPerBeat, bar * 3 / 2 + picturesPerBeat).Select(i => LightAt(start + i * picture))];
                var flashes = FlashesOf(light).ToArray();
                if (flashes.Zip(flashes.Skip(1)).Any(pair => pair.Second - pair.First < bar * .9f))
                    flickering.Add($"{song}, {start:0} s: {string.Join(' ', light.Select(each => $"{each:0.00}"))}");
            }
        }
        Assert.Empty(flickering);

        float LightAt(float time)
        {
            stage.SetSongTime(time);
            Loop.Step();
            using var picture = stage.RenderTexture!.Read();
            return picture.Pixels.Average(static pixel => .2126f * Linear(pixel.Red) + .7152f * Linear(pixel.Green) + .0722f * Linear(pixel.Blue));
        }

        static float Linear(byte seen) => MathF.Pow(seen / 255f, 2.2f);

        // Where it has become that much brighter since it was last darkest.
        static IEnumerable<int> FlashesOf(float[] light)
        {
            float darkest = light[0], brightest = light[0];
            bool isLit = false;
            for (int i = 1; i < light.Length; i++)
            {
                (darkest, brightest) = (MathF.Min(darkest, light[i]), MathF.Max(brightest, light[i]));
                if (!isLit && light[i] > darkest + flash)
                {
                    (isLit, brightest) = (true, light[i]);
                    yield return i;
                }
                else if (isLit && light[i] < brightest - flash) (isLit, darkest) = (false, light[i]);
            }
        }
    }

    [Fact]
    public async Task From_wherever_somebody_who_trains_is_filmed_a_screen_shows_him_beside_the_interface()
    {
        var stage = await Load();
        Show(stage, LiveSceneType.Training);
        using var show = stage.PlayShow(17);
        var camera = LiveApplication.Instance.MainCamera;
        // After the flight with which it begins.
        stage.SetSongTime(30);
        var walls = stage.Object.FindAll<ScreenWindow>();
        foreach (var shot in stage.GetCameraShots(0).Prepend(new()))
        {
            stage.UpdateCameraState(shot.From(stage.GetCameraState(LiveSceneType.Training)));
            Loop.Step();
            // In units of the interface: right of the words, left of the heart, and below the name and the time.
            Vector2[] seen = [.. walls.Where(wall => wall.Middle != null).Select(PlaceOf)];
            Assert.NotEmpty(seen);
            Assert.All(seen, place =>
            {
                float above = place.X < 375 * camera.Aspect ? 152 : 208;
                Assert.True(place.X > 360 && place.X < 750 * camera.Aspect - 164 && place.Y > above, $"{shot.Around}°: {place}");
            });
        }

        Vector2 PlaceOf(ScreenWindow wall)
        {
            var corners = wall.Object.Get<Renderer>()!.Mesh!.Positions;
            var place = camera.ToViewport(corners[0] + (corners[1] - corners[0]) * wall.Middle!.Value.X + (corners[3] - corners[0]) * wall.Middle.Value.Y);
            return new(place.X * 750 * camera.Aspect, (1 - place.Y) * 750);
        }
    }

    [Fact]
    public async Task The_camera_moves_about_the_instructor_and_keeps_him_where_he_is_in_the_picture()
    {
        var stage = await Load();
        Show(stage, LiveSceneType.Training);
        var camera = LiveApplication.Instance.MainCamera;
        var (place, chest) = (camera.Transform.Position, camera.ToViewport(Vector3.UnitY));
        using (stage.PlayShow(17))
            foreach (float time in new[] { 0f, 2, 30, 45, 150 })
            {
                stage.SetSongTime(time);
                Loop.Step();
                var seen = camera.ToViewport(Vector3.UnitY);
                Assert.True(Math.Abs(seen.X - chest.X) < .01f && Math.Abs(seen.Y - chest.Y) < .02f, $"{time} s: {seen} instead of {chest}");
                Assert.NotEqual(place, camera.Transform.Position);
            }
        Loop.Step();
        Assert.Equal(place, camera.Transform.Position);
    }

    [Fact]
    public async Task A_playing_show_allocates_nothing()
    {
        var stage = await Load();
        Show(stage, LiveSceneType.Training);
        using var show = stage.PlayShow(17);
        // The last chorus has everything; whatever is new in it is there after two bars.
        float time = (float)Sections.Last(clip => clip.DisplayName == "chorus").Start;
        long before = 0;
        for (int i = 0; i < 50; i++)
        {
            if (i == 40) before = GC.GetAllocatedBytesForCurrentThread();
            stage.SetSongTime(time + i * .12f);
            Loop.Step();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public async Task Whoever_stands_there_has_a_mask_and_throws_a_shadow_in_the_spot_light()
    {
        var stage = await Load();
        var figure = new SceneObject("Figure") { Layer = Layers.Character }.Add<MeshRenderer>();
        figure.Mesh = new()
        {
            Positions = [new(-.3f, 0, 0), new(-.3f, 1.8f, 0), new(.3f, 1.8f, 0), new(.3f, 0, 0)], Indices = [0, 2, 1, 0, 3, 2],
            Normals = [.. Enumerable.Repeat(Vector3.UnitZ, 4)], Uv0 = new Vector4[4], Uv1 = new Vector4[4], Uv2 = new Vector4[4],
        };
        figure.Mesh.Changed();
        figure.Materials = [new(Shader.Find("Character/Costume"))];
        stage.SwitchCharacterMaskMode(isEnabled: true, activateBackground: true);
        Show(stage, LiveSceneType.Training);
        Assert.Equal((1, 0), (Pixel(stage.CharacterMaskTexture!, .5f, .5f).X, Pixel(stage.CharacterMaskTexture!, .2f, .5f).X));

        // On the floor behind him, to the viewer's left.
        var place = LiveApplication.Instance.MainCamera.ToViewport(new(.8f, 0, -.8f));
        float before = Pixel(stage.RenderTexture, place.X, place.Y).Z;
        // Machines without a graphics card leave this light off.
        var spotLight = Scene.FindAnywhere<SpotLightShadowSource>()!;
        spotLight.SetCameraEnabled(true);
        // Another, for some screen, leaves the floor alone.
        new SceneObject("Lamp").Add<SpotLightShadowSource>().SetCameraEnabled(true);
        Loop.Step();
        Loop.Step();
        float shaded = Pixel(stage.RenderTexture, place.X, place.Y).Z;
        Assert.True(shaded < before * .85f, $"{shaded} against {before}");
        spotLight.SetCameraEnabled(false);
        Loop.Step();
        Assert.Equal(before, Pixel(stage.RenderTexture, place.X, place.Y).Z, .02f);
    }
}
