using System.Globalization;
using System.Text.RegularExpressions;
using Content.Cast;
using Content.Costumes;
using Content.Motions;
using Engine;
using Tavit;
using Tests.Engine;
using Xunit;

namespace Tests.Costumes;

/// <summary>The instructors' spring rigs as text.</summary>
public sealed class RigTextTests : WorldTest
{
    static readonly Lazy<AnimationClip> Jump = new(() =>
    {
        var part = Repertoire.Exercises("content/motions/exercises/whole.txt").First(p => p.Name == "jumpingjack_2");
        return ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value));
    });

    public static TheoryData<int> Everyone => [.. CastRoom.Everyone().Select(man => man.Id)];

    public RigTextTests() => Tests.Content.ShipViews();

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
