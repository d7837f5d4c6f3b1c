using DALU2;
using DALU2.Live;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// The stage with an instructor in one clip: "bend --scene Training --who 6 --motion squat_2 --face a". "--look Evening" lights it otherwise.
/// </summary>
public sealed class Bend : Exhibit
{
    public override async Task Build()
    {
        CatalogInfoManager.Initialize("1.0.0");
        await CatalogInfoManager.Instance.LoadCatalogInfo();
        await OxelManager.InitOxelInProduction();
        await OxelManager.LoadCatalogs(CatalogInfoManager.Instance.GetAssetCatalogs());

        int who = int.Parse(Option("--who") ?? "15");
        var stage = await LiveSceneView.LoadAsync();
        await stage.LoadCharacter(new(who, AssetAddress: $"livecostumesets/{who}/home"), null);
        stage.CurrentCharacterAnimator!.Play(await Load<AnimationClip>($"motions/{Option("--motion") ?? $"wave_{who}_1"}"));
        foreach (var renderer in stage.CurrentCharacterAnimator.Object.FindAll<SkinnedRenderer>())
            if (renderer.IndexOfShape(Option("--face") ?? "smile") is >= 0 and var shape) renderer.SetShape(shape, 1);
        await Frames.Next();
        stage.SetSceneType(Enum.Parse<LiveSceneType>(Option("--scene") ?? "Home"));
        stage.UpdateSceneState();
        if (Option("--look") is { } look) StageLooks.Instance.Show(Resources.Load<StageLook>($"Live/Looks/{look}")!);
        StageLooks.Instance.SongBeats = () => Time.Now * 2;
    }

    static async Task<T> Load<T>(string address) where T : class
    {
        T? loaded = null;
        var handle = AddressSystem.LoadAll<T>(address, asset => loaded = asset);
        while (handle.Status == AddressStatus.Loading) await Frames.Next();
        return loaded ?? throw new FileNotFoundException($"There is no \"{address}\".", handle.Error);
    }
}
