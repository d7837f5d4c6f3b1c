using Tavit.PathUtilExtensions;
using Tavit.CharaErrorCheck;
using Tavit.Collections;
using Tavit.Utility.Sorting;

namespace Tests.Rig;

public sealed class ToolDataTests
{
    [Fact]
    public void A_cut_list_is_read_and_joined()
    {
        var cuts = SequencerData.ParseFromSourceText("""
            "close",100,160,61,120
            wide,0,60,1,60
            broken,0,x,1,60
            [Properties]
            FrameRate,30
            [subcamera  Left]
            side,0,60,1,60
            [Audio]
            song,31
            """)!;
        Assert.Equal(["wide", "close"], cuts.cameraShots.Select(shot => shot.name));
        Assert.Equal((0, 2, 2), (cuts.cameraShots[0].TimelineStartTime, cuts.cameraShots[0].TimelineEndTime, cuts.cameraShots[1].TimelineStartTime));
        Assert.Equal(("Left", 1f), (cuts.subCameraGroups.Single().name, cuts.audioClips.Single().OffsetTime));
        Assert.Null(SequencerData.ParseFromSourceText("wide,0,60,1,60\n[Broken"));

        List<SequencerData.CameraShot> shots = [Shot(0, 100, 1), Shot(101, 150, 102), Shot(153, 160, 152)];
        Assert.Equal([150f, 160], SequencerData.CameraShot.CompactShots(shots).Select(shot => shot.endFrame));
        Assert.Equal(3, SequencerData.CameraShot.CompactShots(shots, [false, true, false]).Count);
        Assert.Equal(100, shots[0].endFrame);

        static SequencerData.CameraShot Shot(float start, float end, float sequence) =>
            new() { startFrame = start, endFrame = end, sequenceStartFrame = sequence };
    }

    [Fact]
    public void A_dance_finds_its_files_and_props()
    {
        var dance = new DanceTemplate
        {
            Name = "Dances/WaltzTEMPLATE", characterBindings = [new() { track = "Emeric" }],
            propBindings = [new() { track = "emeric" }, new() { track = "stage" }, new() { track = "Nobody", group = "g", defaultAsset = "cup" }],
        };
        Assert.Equal("Timelines/Dance/Waltz", dance.GetTimelinePath());
        Assert.Equal(
            (1, 1, 1, 2),
            (dance.GetValidCharacterPropBindings().Length, dance.GetStagePropBindings().Length,
                dance.GetOrphanedPropBindings().Length, dance.GetStandalonePropBindings().Length));
        Assert.Equal("cup", DanceTemplate.FindAssetNameForTrack(dance.propBindings, "G", "nobody", StringComparison.OrdinalIgnoreCase));
        Assert.Equal(
            "a/WaltzTemplate.asset",
            DanceTemplatePathUtil.GetTemplatePathFromTimelinePath(
                DanceTemplatePathUtil.GetTimelinePathFromTemplatePath("a\\Waltz.asset".Replace('\\', '/'))));
        Assert.Equal(new("Emeric", "home"), DanceTimelineNames.CharacterAndCostumeName.BuildFromTrackName("Emeric/home 2"));
        var film = new AuthoringCameraAperture();
        Assert.Equal(new Vector2(2, 1) * (38.887f / 1.625f), film.ComputeCameraSensorSize(2));
        Assert.Equal(38.887f, AuthoringCameraAperture.ComputeApertureFromSensorSize(film.ComputeCameraSensorSize(2), 2).X, 3);
    }

    [Fact]
    public void What_was_taken_back_gives_way_to_what_is_new()
    {
        var history = new History<string>(["A", "B", "C"], 3);
        history.MoveToLast();
        history.ReplaceAfterCurrent("D");
        Assert.Equal(("B C D", "D"), (string.Join(' ', history), history.CurrentItem));
        for (int i = 0; i < 5; i++) history.MoveBack();
        history.ReplaceAfterCurrent("E");
        Assert.Equal(("B E", 1), (string.Join(' ', history), history.CurrentIndex));
        history.ReplaceRangeAfterCurrent(["1", "2", "3", "4"]);
        Assert.Equal("2 3 4", string.Join(' ', history));
        Assert.Throws<ArgumentException>(() => history.SetMaxCount(2));
    }

    [Fact]
    public void Reports_stand_below_their_titles()
    {
        CheckReport whole = new(), part = new();
        whole.AppendReport("Hair", part);
        part.AddWarning(new("loose"));
        whole.AppendReport("Hair", part);
        Assert.Equal((false, "Hair\nloose\n"), (whole.HasErrors, whole.BuildWarningString()));
    }

    [Fact]
    public void Pictures_lie_beside_each_other()
    {
        var packed = RectPacking.PackRects<string>([new("C", 3, 2), new("A", 4, 4), new("B", 2, 4)]);
        Assert.Equal(new(8, 6), packed.Bounds);
        Assert.Equal(
            [("A", new(0, 0)), ("B", new(4, 0)), ("C", new RectPacking.IntVector2(0, 4))],
            packed.PackedRects.Select(rect => (rect.Identifier, rect.Position)));
        Assert.Equal([0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 32, 0, 30, 20, 10, 40], SaveToTGA.BuildTGAData(1, 1, [0x281E140A]));
        Assert.Throws<ArgumentOutOfRangeException>(() => SaveToTGA.BuildTGAData(32768, 1, []));
    }

    [Fact]
    public void The_newest_comes_first()
    {
        DatedItem[] items = [New(2019), New(0), New(2021, 3), New(-1), New(2021), New(2021, 5), New(2019, title: "b")];
        Assert.Equal(["公開日不明", "2021年", "2021年 5月", "2021年 3月", "2019年", "2019年", "その他"], items.Order().Select(item => item.GetDateString()));
        Assert.Equal(["a", "b"], items.Order().Where(item => item.Year == 2019).Select(item => item.Title));

        static DatedItem New(int year, int month = 0, string title = "a") => new(title, year, month, []);
    }

    [Fact]
    public void Proportions_are_kept_in_a_table()
    {
        string text = CharaScaleEntry.CharaEntriesToString(new Dictionary<string, CharaScaleEntry>
        {
            ["Emeric"] = new() { RootScale = new(.9f), ScaleEntries = { ["Head"] = new(1.1f), ["Left,Hand"] = new(1, 2, 3) } },
        });
        var read = CharaScaleEntry.ReadCharaEntries(TextRecordParsing.ParseRecordsFromText(text + "Nilo,1,1,1,Head,2,2\nRavi,2,2,2,,,\n"));
        Assert.Equal(["Emeric", "Ravi"], read.Keys);
        Assert.Equal((new Vector3(.9f), new Vector3(1, 2, 3)), (read["Emeric"].RootScale, read["Emeric"].ScaleEntries["Left,Hand"]));

        string folder = PathUtil.ProjectFolder;
        PathUtil.ProjectFolder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            // A slip in one man's line must not cost him his sizes when another's are saved.
            Assert.True(FileUtil.WriteAllText(CharaScaleEntry.GetCharaScaleDatabasePath(), "Nilo,1.l,1,1\nRavi,2,2,2\n"));
            Assert.True(CharaScaleEntry.WriteProjectDatabase(read));
            Assert.Contains("Nilo,1.l,1,1", FileUtil.ReadAllText(CharaScaleEntry.GetCharaScaleDatabasePath()));
        }
        finally
        {
            Directory.Delete(PathUtil.ProjectFolder, recursive: true);
            PathUtil.ProjectFolder = folder;
        }
    }
}
