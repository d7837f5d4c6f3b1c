using DALU2;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// Any instructor in any scene: the arrows lead to the next ones, Return plays his motion. "--who 51 --scene Talk --motion wave_51" begins
/// there.
/// </summary>
public sealed class Instructor : Exhibit
{
    LiveSceneView stage = null!;
    Character[] everyone = [];
    int who;
    LiveSceneType scene;
    string motion = "";

    public override async Task Build()
    {
        await OpenContent();
        everyone = [.. MasterManager.Instance.Database.CharacterTable.All];
        who = Math.Max(0, Array.FindIndex(everyone, c => $"{c.Id}" == Option("--who")));
        scene = Enum.Parse<LiveSceneType>(Option("--scene") ?? "Home");
        stage = await LiveSceneView.LoadAsync();
        new SceneObject("Keys").Add<Keys>().Exhibit = this;
        await Show();
    }

    static async Task OpenContent()
    {
        MasterManager.Instance.Initialize();
        CatalogInfoManager.Initialize("1.0.0");
        await CatalogInfoManager.Instance.LoadCatalogInfo();
        await OxelManager.InitOxelInProduction();
        await OxelManager.LoadCatalogs(CatalogInfoManager.Instance.GetAssetCatalogs());
    }

    async Task Show()
    {
        var character = everyone[who];
        motion = Option("--motion") ?? MasterManager.Instance.Database.TalkAnimationTable.All
            .Select(m => m.Motion!).FirstOrDefault(m => m.EndsWith($"_{character.Id}")) ?? "";
        await stage.LoadCharacter(character, motion);
        await Frames.Next();
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
        stage.WarmUpCharacter();
    }

    sealed class Keys : Component
    {
        public Instructor Exhibit = null!;

        protected override void OnUpdate()
        {
            int man = Step("Right", "Left"), kind = Step("Down", "Up");
            if (WasPressed("Return")) Exhibit.stage.PlayTalkAnimation(Exhibit.motion, null, false);
            if (man == 0 && kind == 0) return;
            Exhibit.who = (Exhibit.who + man + Exhibit.everyone.Length) % Exhibit.everyone.Length;
            Exhibit.scene = (LiveSceneType)(((int)Exhibit.scene + kind + 6) % 6);
            Exhibit.Show().Forget();
        }

        static int Step(string next, string previous) => WasPressed(next) ? 1 : WasPressed(previous) ? -1 : 0;

        static bool WasPressed(string key) => Input.Events.Any(e => e.Kind == InputKind.KeyDown && e.Key == key);
    }
}
