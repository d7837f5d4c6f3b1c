using Content;
using Content.Costumes;
using Tavit.Collections;
using Tavit.Legacy;

namespace Gallery;

/// <summary>
/// "--who 51 --motion jumpingjack_2,squat_2": tune how his hair swings in one motion and the other. What is saved is his from the next build of the
/// content on. "--again on" goes on where the salon was left the last time, "--like 40" begins with another instructor's springs.
/// </summary>
public sealed class HairSalon : StageExhibit
{
    public override string About => "An instructor's hair, tuned while he dances and saved for the game.";

    static readonly string[] Numbers = ["strength", "damping", "gravity", "bounce", "windInfluence"];

    /// <summary>Seconds after which a slider has come to rest.</summary>
    const double Rest = .5;

    readonly History<string> history = new(50);
    SceneObject man = null!;
    Desk desk = null!;
    /// <summary>Bones that swing. A rig that was saved for another haircut knows others.</summary>
    string[] hair = [];
    double lastChange = double.PositiveInfinity;

    public override async Task Build()
    {
        int who = Number("--who", 51);
        string[] motions = [.. (Option("--motion") ?? "jumpingjack_2,squat_2,march_2").Split(',').Select(name => $"motions/{name}")];
        var stage = await OpenStage(who, motions[0], LiveSceneType.Training);
        man = stage.CurrentCharacterAnimator!.Object;
        WatchFromAllSides(turn: 60, height: 1.35f, distance: 2.6f);
        if (Option("--again") != null) SpringBoneSetup.AutoLoad(man.Get<SpringManager>()!);
        if (Option("--like") is { } id)
        {
            var other = Wardrobe.Dress(int.Parse(id));
            DynamicsSetup.BuildFromRecordText(man, DynamicsSetup.BuildDynamicsSetupString(other), new() { UpdateExistingOnly = true });
            other.DestroyNow();
        }

        // Each motion goes on where it was left, so that hair can be watched at the same place again.
        var dance = new ClipGraphSkinAnimator(man.Get<Animator>()!);
        var animations = motions.Select(async motion => new CharaAnimationAsset { skinAnimation = await Load<AnimationClip>(motion) });
        dance.AddAnimationSet(new() { animations = await Task.WhenAll(animations) });
        int shown = 0;

        string file = Repository.PathOf(CostumeRoom.RigOf(who));
        hair = [.. man.FindAll<SpringBone>().Select(bone => bone.Object.Name)];
        string[] parts = [.. man.FindAll<SpringBone>().Select(bone => HairSprings.PartOf(bone.Object.Name)).Distinct()];
        var comb = man.Add<Comb>();
        comb.Enabled = false;
        desk = new(Numbers, parts,
            ("save", () => desk.Notice.Save(file, Rig, CostumeCheck.Check(man).Warnings is [var warning, ..]
                ? $"But: {warning}"
                : "His hair swings like this from the next build of the content on.")),
            ("load", () => Take(File.Exists(file) ? FileUtil.ReadAllText(file) : "")),
            ("undo", () => Go(history.MoveBack)), ("redo", () => Go(history.MoveForward)), ("new", Renew),
            ("motion", () => dance.Play(0, dance.GetAnimationNames().ElementAt(++shown % motions.Length), CurveWrap.Loop, 0)),
            ("comb", () => comb.Enabled = !comb.Enabled));
        for (int row = 0; row < parts.Length; row++)
            for (int column = 0; column < Numbers.Length; column++)
                Connect(row, column, parts[row], AuthoredMember.Find(typeof(SpringBone), Numbers[column])!);
        Remember();
        EachFrame(() =>
        {
            if (Time.Now - lastChange > Rest) Remember();
        });
    }

    string Rig => DynamicsSetup.BuildDynamicsSetupString(man);

    void Remember()
    {
        lastChange = double.PositiveInfinity;
        history.ReplaceAfterCurrent(Rig);
        SpringBoneSetup.AutoSave(man.Get<SpringManager>()!);
    }

    void Go(Action move)
    {
        move();
        if (DynamicsSetup.BuildFromRecordText(man, history.CurrentItem)) desk.Refresh();
    }

    void Take(string rig)
    {
        if (!DynamicsSetup.BuildFromRecordText(man, rig, new() { RequiredBones = hair })) return;
        desk.Refresh();
        Remember();
    }

    /// <summary>Takes all his springs away and gives him usual ones.</summary>
    void Renew()
    {
        Transform[] locks = [.. man.FindAll<SpringBone>().Select(bone => bone.Transform).Where(bone => bone.Parent!.Object.Get<SpringBone>() == null)];
        SpringBoneSetup.DestroySpringBones(man);
        foreach (var hair in locks) SpringBoneSetup.AssignSpringBonesRecursively(hair);
        foreach (var bone in man.FindAll<SpringBone>()) SpringBoneSetup.CreateSpringPivotNode(bone, man);
        man.Get<SpringManager>()!.Initialize(forceReset: true);
        desk.Refresh();
        Remember();
    }

    /// <summary>The slider reaches from 0 to three times what the bones have now.</summary>
    void Connect(int row, int column, string part, AuthoredMember number)
    {
        desk.Connect(row, column, Now() is > 0 and var now ? now * 3 : 1, Now, wanted =>
        {
            foreach (var bone in Bones())
            {
                number.Set(bone, wanted);
                bone.CacheDampingCoefficient();
            }
            lastChange = Time.Now;
        });

        IEnumerable<SpringBone> Bones() => man.FindAll<SpringBone>().Where(bone => HairSprings.PartOf(bone.Object.Name) == part);

        float Now() => (float)number.Get(Bones().First())!;
    }

    /// <summary>Lets a tail swing as one curve instead of bending at its bones.</summary>
    [Runs(Late = LateOrder.SpringJobs)]
    sealed class Comb : Component
    {
        SpringBoneChainSmoother chain = null!;

        protected override void OnCreated() => chain = Object.Add<SpringBoneChainSmoother>();

        protected override void OnLateUpdate()
        {
            // Tuning makes them anew.
            chain.Bones = [.. Object.FindAll<SpringBone>().Where(bone => HairSprings.PartOf(bone.Object.Name) == "tail").OrderBy(bone => bone.Object.Name)];
            chain.Apply();
        }
    }
}
