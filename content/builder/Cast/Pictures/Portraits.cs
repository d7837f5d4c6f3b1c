namespace Content.Cast;

/// <summary>
/// The pictures of an instructor that the screens show, cut out on clear ground. {0} is his number. Figures on the left look to the
/// right and the other way round; the small ones keep their size and their feet in place when they change their pose.
/// </summary>
static class Portraits
{
    const string Guts = "guts", Glad = "glad", Idle = "idle";

    /// <summary>Some are asked for under two names: those of UIResourcesPath begin with a capital, those of CharacterPath don't.</summary>
    sealed record Shot(string[] Names, Func<Studio, Model> Pose, Func<Studio, View> View, float Outline = 1);

    static readonly Shot[] All =
    [
        new(["character/square1/character_square1_{0}"], man => man.Pose("stand", man.Man.Mood),
            man => man.HeadView(256, 37, Math.Sign(man.Man.Yaw) * 16)),
        new(["Character/figure/character_figure_{0}", "character/full1/character_full1_{0}"], man => man.Pose(man.Man.Pose, man.Man.Mood),
            man => new(640, 1120) { Target = new(0, 106, 0), Span = 222, Yaw = man.Man.Yaw, Pitch = 2 }),
        new(["character/sd/square1/character_sd_square1_{0}"], man => man.PoseSmall("stand", man.Man.Mood),
            _ => SmallView(384, 384, 12), 1.5f),
        Small("left", Idle, -16, "character", "Character"), Small("left", Glad, -16, "character", "Character"),
        Small("left", Guts, -16, "Character"), Small("right", Idle, 16, "character"), Small("right", Glad, 16, "character"),
    ];

    static Shot Small(string side, string mood, float yaw, params string[] folders) =>
        new([.. folders.Select(folder => $"{folder}/sd/{side}/sd_{side}_{{0}}_{mood}")],
            man => man.PoseSmall(mood == Idle ? "hip" : mood, mood), _ => SmallView(640, 960, yaw), 1.5f);

    /// <summary>Wide enough for raised arms and the highest hair.</summary>
    static View SmallView(int width, int height, float yaw) =>
        new(width, height) { Target = new(0, 35.2f, 0), Span = 74, Yaw = yaw, Pitch = 3 };

    public static void AddTo(AssetPack pack, Studio man) => Parallel.ForEach(All, shot =>
    {
        var view = shot.View(man);
        byte[] picture = Studio.ToWebp(ToonRenderer.Draw(shot.Pose(man), view, 3, shot.Outline), view.Width, view.Height);
        lock (pack)
            foreach (string name in shot.Names) pack.Add(string.Format(name, man.Man.Id), AssetType.Picture, picture);
    });
}
