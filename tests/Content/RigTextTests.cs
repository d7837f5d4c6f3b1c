using System.Globalization;
using System.Text.RegularExpressions;
using Content.Cast;
using Content.Costumes;
using Tavit.SceneObjectExtensions;

namespace Tests.Costumes;

/// <summary>The instructors' spring rigs as text.</summary>
public sealed class RigTextTests : CastTest
{
    [Theory, MemberData(nameof(Everyone))]
    public void A_rig_that_was_taken_away_swings_again_as_before(int id)
    {
        SceneObject usual = Wardrobe.Dress(id), man = Wardrobe.Dress(id);
        string text = DynamicsSetup.BuildDynamicsSetupString(man);
        foreach (var pivot in man.FindAll<SpringBonePivot>()) pivot.Object.DestroyNow();
        foreach (var collider in man.FindAll<SpringCollider>()) collider.Object.DestroyNow();
        foreach (var bone in man.FindAll<SpringBone>()) bone.DestroyNow();
        man.Get<SpringManager>()!.DestroyNow();

        Assert.True(DynamicsSetup.BuildFromRecordText(man, text));
        Assert.Equal(Rounded(text), Rounded(DynamicsSetup.BuildDynamicsSetupString(man)));
        foreach (var each in (SceneObject[])[usual, man]) each.Get<Animator>()!.Play(Jump.Value);
        for (int i = 0; i < 60; i++) Loop.Step(1f / 60);
        var ways = usual.Get<SpringManager>()!.springBones.Zip(man.Get<SpringManager>()!.springBones, (a, b) => Vector3.Distance(a.tailPos, b.tailPos));
        Assert.All(ways, way => Assert.InRange(way, 0, 1e-3f));
    }

    /// <summary>Angles come back with another last digit, and 0 as 360.</summary>
    static string Rounded(string text) => Regex.Replace(text, @"(?<=,)-?[\d.]+(E-\d+)?(?=[,\r\n])",
        number => $"{Math.Round(double.Parse(number.Value, CultureInfo.InvariantCulture), 2) % 360}");

    [Fact]
    public void Small_helpers_come_back_and_somebody_else_takes_over_what_he_can()
    {
        SceneObject man = Wardrobe.Dress(51), other = Wardrobe.Dress(15);
        var apron = new SceneObject("Apron", SkeletonDefinition.Usual.GetBone(man, HumanBone.Hips)).Add<HighLeg>();
        apron.hipPivot = apron.Transform.Parent;
        apron.legs = [new() { start = SkeletonDefinition.Usual.GetBone(man, HumanBone.LeftFoot), end = apron.Transform }];
        var look = apron.Object.Add<LookAt>();
        (look.targetOffset, look.target) = (new(1, 2, 3), apron.hipPivot);
        man.Get<SpringManager>()!.springBones[0].strength = 123;
        string text = DynamicsSetup.BuildDynamicsSetupString(man);
        (apron.legs, look.target) = ([], null);
        Assert.True(DynamicsSetup.BuildFromRecordText(man, text));
        Assert.Equal((apron.hipPivot, apron.Transform, new Vector3(1, 2, 3)), (look.target, apron.legs.Single().end, look.targetOffset));

        // Neither a pause nor a second skull is anything that he had.
        text = text.Replace("isPaused,False", "isPaused,True").Replace("HairCol_Skull,Head", "HairCol_Skull,Neck");
        string[] Bones() =>
            [.. other.AllTransforms()
                .Where(place => place.Object.Get<SpringCollider>() != null || place.Object.Get<SpringBone>() != null)
                .Select(place => place.Name)];
        var before = Bones();
        string shared = man.Get<SpringManager>()!.springBones[0].Object.Name;
        Assert.True(DynamicsSetup.BuildFromRecordText(other, text, new() { UpdateExistingOnly = true }));
        Assert.Equal(before, Bones());
        Assert.False(other.Get<SpringManager>()!.isPaused);
        Assert.Equal(123, other.FindAll<SpringBone>().Single(bone => bone.Object.Name == shared).strength);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void A_rig_that_hangs_on_the_skeleton_leaves_its_bones_where_they_are(bool isUpdate)
    {
        SceneObject saved = Wardrobe.Dress(51), man = Wardrobe.Dress(51), other = Wardrobe.Dress(51);
        var (neck, head) = (SkeletonDefinition.Usual.GetBone(saved, HumanBone.Neck)!, SkeletonDefinition.Usual.GetBone(saved, HumanBone.Head)!);
        head.Object.Add<SpringSphereCollider>();
        neck.LocalAngles = head.LocalAngles = new(20, 0, 0);
        saved.Get<SpringManager>()!.springBones[0].pivotNode = neck;
        string text = DynamicsSetup.BuildDynamicsSetupString(saved);
        // Skin hangs on these, and nothing else is asked here.
        Transform[] bones =
        [
            .. new[] { man, other }.SelectMany(each => each.FindAll<SkinnedRenderer>()).SelectMany(renderer => renderer.Bones).OfType<Transform>().Distinct(),
        ];
        var before = bones.Select(bone => (bone.LocalPosition, bone.LocalRotation, bone.LocalScale)).ToArray();
        foreach (var withColliders in new[] { other, man })
            Assert.True(DynamicsSetup.BuildFromRecordText(man, text, new() { UpdateExistingOnly = isUpdate, ColliderRoot = withColliders }));
        Assert.Equal(before, bones.Select(bone => (bone.LocalPosition, bone.LocalRotation, bone.LocalScale)));
        Assert.Equal("Neck", man.Get<SpringManager>()!.springBones[0].pivotNode!.Name);
    }

    [Fact]
    public void A_rig_may_be_read_for_other_bones_than_it_was_saved_for()
    {
        var man = Wardrobe.Dress(51);
        SpringBone[] bones = [.. man.FindAll<SpringBone>()];
        string[] names = [.. bones.Select(bone => bone.Object.Name)];
        foreach (var bone in bones) bone.strength = 123;
        string text = DynamicsSetup.BuildDynamicsSetupString(man).Replace($"\n{names[0]},", "\n//,");
        Assert.True(DynamicsSetup.BuildFromRecordText(man, text, new() { RequiredBones = names[..^1] }));
        var springs = man.FindAll<SpringBone>().ToDictionary(bone => bone.Object.Name);
        Assert.Equal(names[..^1].Order(), springs.Keys.Order());
        Assert.Equal((new SpringBone().strength, 123), (springs[names[0]].strength, springs[names[1]].strength));
        Assert.NotNull(springs[names[0]].pivotNode.Alive());
    }

    [Fact]
    public void New_springs_know_which_way_is_outwards()
    {
        var man = Wardrobe.Dress(51);
        Transform hair = man.FindAll<SpringBone>().First(bone => bone.Transform.Parent!.Object.Get<SpringBone>() == null).Transform;
        var before = man.FindAll<SpringBone>().ToDictionary(bone => bone.Transform, bone => bone.pivotNode!.Up);
        SpringBoneSetup.DestroySpringBones(man);
        Assert.Empty(man.FindAll<SpringBonePivot>());
        SpringBoneSetup.AssignSpringBonesRecursively(hair);
        var bones = man.FindAll<SpringBone>();
        Assert.NotEmpty(bones);
        foreach (var bone in bones)
        {
            var pivot = SpringBoneSetup.CreateSpringPivotNode(bone, man).Transform;
            Assert.InRange(Vector3.Dot(-pivot.Right, Vector3.Normalize(bone.Transform.Children[0].Position - bone.Transform.Position)), .999f, 1.001f);
            Assert.InRange(Vector3.Dot(-pivot.Forward, before[bone.Transform]), .3f, 1.001f);
            Assert.Equal((true, -20, 20), (bone.yAngleLimits.active, bone.yAngleLimits.min, bone.yAngleLimits.max));
        }
        bones[1].pivotNode = bones[0].pivotNode;
        SpringBoneSetup.FixAllPivotNodePositions(man);
        Assert.InRange(Vector3.Distance((bones[0].Transform.Position + bones[1].Transform.Position) / 2, bones[0].pivotNode!.Position), 0, 1e-5f);
    }

    [Fact]
    public void Muscles_swell_when_joints_bend()
    {
        var man = Wardrobe.Dress(51);
        var skeleton = SkeletonDefinition.Usual;
        foreach (bool isBent in (bool[])[false, true])
        {
            float angle = isBent ? 1 : 0;
            skeleton.GetBone(man, HumanBone.LeftLowerArm)!.LocalAngles = new(0, 110 * angle, 0);
            skeleton.GetBone(man, HumanBone.RightLowerArm)!.LocalAngles = new(0, -110 * angle, 0);
            skeleton.GetBone(man, HumanBone.LeftFoot)!.LocalAngles = new(35 * angle, 0, 0);
            Loop.Step();
            foreach (var (muscle, outwards) in new[] { ("LeftBiceps", 1), ("RightBiceps", 1), ("LeftCalf", -1) })
                Assert.Equal(isBent, man.FindChildByName(muscle)!.LocalPosition.Z * outwards > .005f);
        }
    }

    [Fact]
    public void A_check_names_what_an_instructor_lacks()
    {
        var man = Wardrobe.Dress(51);
        Assert.False(CostumeCheck.Check(man).HasErrors);
        SkeletonDefinition.Usual.GetBone(man, HumanBone.LeftFoot)!.Object.DestroyNow();
        string errors = CostumeCheck.Check(man).BuildErrorString();
        Assert.Contains("\"LeftFoot\"", errors);
        Assert.Contains("Driven keys", errors);
    }

    [Theory]
    [InlineData("")]
    [InlineData("Nothing of this, \"is a rig")]
    [InlineData("version,9\n[SpringManager]\nspeed,0")]
    [InlineData("version,14\n[SpringBones]\nNobody,1,1,1,1,1,,1,1,1,Head,True,0,0,True,0,0")]
    [InlineData("version,14\n[SpringBones]\nTail1\n[Pivots]\nTail1_Pivot,Head,x\n[Colliders]\nHairCol_Skull,Head,0,0,0,0,0,0,1,1,1,False,sp,wide")]
    [InlineData("version,4\n[Colliders]\nHairCol_Skull,Nowhere,0,0,0,0,0,0,1,1,1,sp,1")]
    public void No_text_destroys_a_rig(string text)
    {
        var man = Wardrobe.Dress(51);
        string before = DynamicsSetup.BuildDynamicsSetupString(man);
        Assert.False(DynamicsSetup.BuildFromRecordText(man, text));
        Assert.Equal(before, DynamicsSetup.BuildDynamicsSetupString(man));
    }

    [Fact]
    public void Old_texts_are_read_in_their_own_units()
    {
        var bone = new SpringBone();
        new DynamicsSetup("version,3\nTail,.02,4,.1,0,-9.8,0,.5,Head,true,-20,10,false,0,0,1,2,a,b,Skull").ReadSpringBones().Single().ApplyNumbers(bone);
        Assert.Equal((5, 19.8f, .5f, .02f, 0, -20), (bone.strength, bone.gravity, bone.windInfluence, bone.radius, bone.bounce, bone.yAngleLimits.min));
        Assert.Equal(.1f / (2 * .01704188f + .0293538f), bone.damping, 4);
    }

    [Fact]
    public void Tables_are_read_as_people_leave_them()
    {
        var rows = TextRecordParsing.ParseRecordsFromText("before\r// not, this\r\n\n [Bones] ,x\n a b\t\"1,\n\"\"2\"\" \"3 , \n  # nor this\n[next]\nc");
        Assert.Equal(["a b|1,\n\"2\" 3|"], TextRecordParsing.GetSectionRecords(rows, "bones").Select(row => string.Join('|', row.Items)));
        Assert.Equal(["before"], TextRecordParsing.GetSectionRecords(rows, "").Select(row => row.GetString(0)));
        Assert.Empty(TextRecordParsing.GetSectionRecords(rows, "nobody"));
    }
}
