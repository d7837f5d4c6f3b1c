/*
 * Declares two jobs, one that packs the shaders' text and one that builds the rest of the stage.
 * FillStage gathers the meshes, pictures and markup that the other classes of the stage make and
 * stores them in one pack. The pieces find each other by asset name alone: a material names its
 * shader and pictures as text, so a renamed asset must be renamed in the markup that cites it too.
 * AddUnderstudy adds a set of character materials to the same pack.
 */
using System.Globalization;
using Content.Cast;
using Content.Costumes;
using Content.Stage.Crowd;
using Tavit;

namespace Content.Stage;

/// <summary>What the stage's picture is made of: shaders, meshes and painted things, below "Stage/".</summary>
public static class StageRoom
{
    const string Shaders = "content/shaders", Code = "content/builder/Stage";

    /// <summary>Below "Stage/Materials/".</summary>
    static readonly (string Name, string Markup)[] Materials =
    [
        ("Stands", "<Material shader='Stage/Surface' />"),
        ("Flags", "<Material shader='Stage/Surface' keywords='WAVES' />"),
        ("Arch", $"<Material shader='Stage/Screen' _RunnerGap='{RunnerGap}' _ViewerFilm='Stage/Runners/{Viewer}' />"),
        ("ArchTubes", "<Material shader='Stage/Tube' />"),
        ("Board", "<Material shader='Stage/Screen' _Lanes='1' />"),
        ("Floor", "<Material shader='Stage/Floor' _LaneNumbers='Stage/LaneNumbers' />"),
        ("FloorPlay", "<Material shader='Stage/FloorPlay' />"),
        ("Backdrop", "<Material shader='Stage/Backdrop' />"),
        ("CrowdSticks", "<Material shader='Stage/GlowStick' />"),
        ("Tunnel", "<Material shader='Stage/Strips' _Strips='4' />"),
        ("Wall", "<Material shader='Stage/Wall' />"),
        ("Glass", "<Material shader='Stage/Glass' />"),
        ("Poster", "<Material shader='Stage/Poster' />"),
        ("Thing", "<Material shader='Stage/Thing' />"),
        ("Lens", "<Material shader='Stage/Lens' />"),
        ("Sky", "<Material shader='Stage/Sky' />"),
        ("FogLight", "<Material shader='Stage/LightCylinder' />"),
        ("GridPanel", "<Material shader='Stage/GridPanel' />"),
        ("Drones", "<Material shader='Stage/Drone' />"),
        ("Sparks", "<Material shader='Stage/Spark' />"),
        ("Dust", "<Material shader='Stage/Dust' />"),
        ("Bulbs", "<Material shader='Stage/Bulb' />"),
    ];

    /// <summary>Two of each run on the arch.</summary>
    static string RunnerGap => (LightArch.Length / 2).ToString("0.###", CultureInfo.InvariantCulture);

    /// <summary>Whose figure stands for the player on the arch.</summary>
    const int Viewer = 9;

    public static IEnumerable<Job> Jobs()
    {
        yield return new("shaders", [Shaders], FillShaders, .01f) { Destination = Destination.Game };
        // The engine's Mesh.cs stands among the sources because the stored bytes of the meshes
        // come from that class.
        yield return new("stage", [Code, CrowdPlan.Text, "engine/Assets/Mesh.cs"], FillStage, 2) { Destination = Destination.Game };
    }

    static void FillShaders(AssetPack pack)
    {
        // Dropping the extension turns "Stage/Floor.glsl" into "Stage/Floor", the form in which
        // the materials above name their shaders.
        foreach (var (file, name) in DirectoryUtil.GetCopyPaths(Repository.PathOf(Shaders), "", "*.glsl"))
            pack.AddText(Path.ChangeExtension(name, null), File.ReadAllText(file));
    }

    static void FillStage(AssetPack pack)
    {
        // The casing of the arch and the seats go into one mesh and so share one material. Both
        // must be added before Finish, which copies what has been collected up to then.
        var stands = new StageMesh("Stands");
        LightArch.AddCasing(stands);
        Grandstand.AddSeats(stands);
        StageMesh[] meshes =
        [
            Ground.Floor(), Ground.Play(), Ground.Backdrop(), stands, LightArch.Screen(),
            LightArch.Tubes(), Grandstand.Board(), Grandstand.MastFrames(), Grandstand.FlagRow(),
            .. CrowdPlan.Meshes(), ShowLights.Sparks(), Walls.BesideArch("LeftWall", -1),
            Walls.BesideArch("RightWall", 1), Walls.Tunnel(), Walls.Globe(), Walls.Pillar(), Walls.Square(), Walls.Block(),
        ];
        // The name given to each StageMesh becomes the end of its asset path, so names must differ
        // within this list.
        foreach (var mesh in meshes.Select(m => m.Finish())) pack.Add($"Stage/{mesh.Name}", AssetType.Mesh, mesh.ToBytes());
        foreach (var (name, markup) in Materials) pack.AddMarkup($"Stage/Materials/{name}", markup);
        // Each sky gets its own painter, so the pack is the one thing the threads share. Painting,
        // the slow part, happens outside the lock. ForEach returns when the last sky is done,
        // which is why the additions after it need no lock.
        Parallel.ForEach(Sky.All, sky =>
        {
            byte[] picture = new SkyPainter(sky).Paint();
            lock (pack) pack.Add($"Stage/Sky/{sky.Name}", AssetType.Picture, picture);
        });
        AddUnderstudy(pack);
        LightSprites.AddTo(pack);
        AirSprites.AddTo(pack);
        pack.AddMarkup("Stage/Lamps", LampRig.Write());
        pack.Add("Stage/LaneNumbers", AssetType.Picture, StagePictures.LaneNumbers());
        pack.Add("Stage/Lamp.repeat", AssetType.Picture, StagePictures.Lamp());
        pack.Add("Stage/CharacterShadowAtlas", AssetType.Picture, StagePictures.SoftShadows());
        // The three parts are the cells of SoftShadows from left to right, 64 pixels each; the
        // first leaves out X and starts at 0. A change of size or order there must be repeated
        // here.
        pack.AddMarkup("Stage/CharacterShadows", """
            <LiveSpriteAtlasAsset Texture="Stage/CharacterShadowAtlas"> <Sprites>
              <SheetPart Name="CharacterFootShadow" Width="64" Height="64" /> <SheetPart Name="CharacterCrossShadow" X="64" Width="64" Height="64" />
              <SheetPart Name="CharacterBodyShadow" X="128" Width="64" Height="64" />
            </Sprites> </LiveSpriteAtlasAsset>
            """);
        pack.Add("Stage/Spectators.data", AssetType.Picture, SpectatorSheet.Paint());
        // Sizes come from SpectatorSheet, which also paints the picture, so the two agree. The
        // cell count is one for each spectator in each stance, and follows when either list grows.
        pack.AddMarkup("Stage/Spectators", $"<LiveTextureMovieAsset Texture='Stage/Spectators.data' ShrinkEdge='0'"
            + $" TextureWidth='{SpectatorSheet.Width}' TextureHeight='{SpectatorSheet.Height}' CellWidth='{SpectatorSheet.CellWidth}'"
            + $" CellHeight='{SpectatorSheet.CellHeight}' CellCount='{Spectator.All.Length * Stance.All.Length}' />");
        pack.Add("Stage/Sun", AssetType.Picture, StagePictures.Sun());
        pack.Add("Stage/Mist.data.repeat", AssetType.Picture, StagePictures.Mist());
    }

    /// <summary>
    /// Materials like an instructor's, with which the stage is rehearsed before he has been downloaded. All that matters of their pictures
    /// is the kind: a palette, or one to be read from afar.
    /// </summary>
    static void AddUnderstudy(AssetPack pack)
    {
        // The palette lies in the same folder as the materials, so no material may be called
        // "palette.sharp".
        const string Folder = "Stage/Understudy/", Palette = Folder + "palette.sharp";
        pack.Add(Palette, AssetType.Picture, Cast.CastPalette.OfProps().ToPng());
        foreach (string material in Surfaces.Names)
        {
            // The callback turns the names of pictures into assets. "palette" leads to the one
            // added above; any other name gets the runner's film of the viewer, "Stage/Runners/9",
            // whatever it was meant to show.
            var markup = Surfaces.Write(material, picture => picture == "palette" ? Palette : $"Stage/Runners/{Viewer}");
            pack.AddMarkup(Folder + material, markup.ToString());
        }
    }
}
