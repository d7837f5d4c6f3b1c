using DALU2;
using Engine;
using Tavit;
using Tavit.Legacy;
using Tavit.LipSync;
using Vemlo;

namespace Gallery;

/// <summary>Animation sets on an instructor.</summary>
public sealed class TeaTime : StageExhibit
{
    public override string About => "A set of animations with faces, a cup and a camera of their own; one waves over the others.";

    public override async Task Build()
    {
        int who = int.Parse(Option("--who") ?? "51");
        await OpenContent();
        var stage = await LiveSceneView.LoadAsync();
        await stage.LoadCharacter(new(who, AssetAddress: $"livecostumesets/{who}/home"), null);
        stage.SetSceneType(LiveSceneType.Talk);
        stage.UpdateSceneState();
        var man = stage.CurrentCharacterAnimator!.Object;
        var cup = (await Load<Template>("props/cup")).Instantiate().Transform.Find("GodNull")!;
        cup.SetParent(man.Transform.Find("Reference"), keepWorld: false);
        cup.Object.Name = "cup";
        man.Add<ActiveRenderers>();
        man.Add<MultiBlendShapeAnimator>();
        man.Add<OnOffPartsController>();
        man.Add<CharaCameraAnimator>().targetCamera = DALU2.Live.LiveApplication.Instance.MainCamera;
        var player = man.Add<CharaAnimationPlayer>();
        player.AddAnimationSet(await Load<CharaAnimationSet>("animationsets/tea-time"));
        player.PlayAnimation(0, Option("--play") ?? "tea", crossFade: false);
    }
}
