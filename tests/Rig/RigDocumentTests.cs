/*
 * Checks that a character's rig can be written as text and rebuilt from it, on the same character
 * or on another. The constraint and driven-key tests build a giver and a taker with NewMan, write
 * the giver's controller out through its serializer, read the text against the taker and call
 * RebuildController; the controller must then be run once before bones move. The spring tests hand
 * record text to DynamicsSetup.BuildFromRecordText for objects made from a template. The skeleton
 * test stands apart and only reads a list of bone names.
 */
using Tavit.DrivenKeyControllerExtensions;
using Tavit.SceneObjectExtensions;
using DrivenAttribute = Tavit.DrivenKey.DrivenAttribute;

namespace Tests.Rig;

/// <summary>Constraints, driven keys and springs that one character gives to another.</summary>
public sealed class RigDocumentTests : WorldTest
{
    /// <summary>
    /// Man holds Hips, which holds Hand, Head and Ball. These three names have four letters, so the
    /// bones lie together at (4, 1, 0). With a prefix such as "Other:" the plain name "Ball" still
    /// finds "Other:Ball", because the lookup passes over the namespace.
    /// </summary>
    static SceneObject NewMan(string prefix = "")
    {
        var man = new SceneObject("Man");
        var hips = new SceneObject(prefix + "Hips", man.Transform);
        foreach (string bone in (string[])["Hand", "Head", "Ball"])
            new SceneObject(prefix + bone, hips.Transform).Transform.LocalPosition = new(bone.Length, 1, 0);
        // Another hand further down: names alone don't tell them apart.
        new SceneObject(prefix + "Hand", man.FindChildByName("Ball")!).Transform.LocalPosition = new(0, 0, 7);
        return man;
    }

    [Fact]
    public void Constraints_hold_another_character_with_the_same_names()
    {
        SceneObject giver = NewMan(), taker = NewMan("Other:");
        var second = giver.FindChildByName("Ball")!.Children[0];
        var controller = giver.Add<ConstraintController>();
        controller.pointConstraints =
        [
            new()
            {
                constrainedObject = giver.FindChildByName("Ball"),
                targets = [giver.FindChildByName("Hand")!, giver.FindChildByName("Head")!], weights = [1, 3], localOffset = new(0, 2, 0),
            },
        ];
        controller.aimConstraints =
        [
            new()
            {
                constrainedObject = giver.FindChildByName("Head"), targets = [second], offsetRotation = Turn.FromAngles(1, 2, 3), isEnabled = false,
            },
        ];
        string text = ConstraintControllerSerializer.CreateFromController(controller).ToText(giver);

        var own = taker.Add<ConstraintController>();
        // The second hand is written as a path, and a path has to carry the taker's namespace,
        // whereas bare names marked with # find their bones without it.
        Assert.True(RigDocument.FromText<ConstraintControllerSerializer>(
            text.Replace("Hips/Ball/Hand", "Other:Hips/Other:Ball/Other:Hand"), taker)!.RebuildController(own));
        own.UpdateConstraints();
        // Both targets lie at (4, 1, 0), so the weights 1 and 3 average to that same point, and
        // the offset of (0, 2, 0) lifts Ball to (4, 3, 0).
        Assert.Equal(new Vector3(4, 3, 0), taker.FindChildByName("Ball")!.LocalPosition);
        Assert.Same(taker.FindChildByName("Ball")!.Children[0], own.aimConstraints![0]!.targets![0]);
        Assert.Equal((controller.aimConstraints[0]!.offsetRotation, false), (own.aimConstraints[0]!.offsetRotation, own.aimConstraints[0]!.isEnabled));

        // People forget the marks in lists.
        var written = RigDocument.FromText<ConstraintControllerSerializer>(text.Replace("\"#Hand", "\"Hand"), giver)!;
        Assert.Same(giver.FindChildByName("Hand"), written.pointConstraints[0]!.targets![0]);

        var before = own.pointConstraints;
        foreach (string bad in (string[])["", "<", "<SpringBone />", text.Replace("HM_", "hm_"), text.Replace("version=\"1\"", "version=\"2\"")])
            Assert.Null(RigDocument.FromText<ConstraintControllerSerializer>(bad, taker));
        // This text is well formed and can be read, but names such as #Xall lead to no bone. That
        // shows only in RebuildController, which returns false and leaves the previous list in
        // place, the very same instance.
        Assert.False(RigDocument.FromText<ConstraintControllerSerializer>(text.Replace("#B", "#X").Replace("#He", "#X"), taker)!.RebuildController(own));
        Assert.Same(before, own.pointConstraints);
    }

    [Fact]
    public void A_muscle_follows_the_poses_in_which_it_was_shaped()
    {
        SceneObject giver = NewMan(), taker = NewMan();
        Transform hand = giver.FindChildByName("Hand")!, ball = giver.FindChildByName("Ball")!;
        var controller = giver.Add<DrivenKeyController>();
        // SetDrivenKey records the pose that the two bones have at that moment, so the pose is set
        // first. The angle 350 is kept as -10, which sorts it before 10, and the second key at 10
        // replaces the first, so the size 9 is gone.
        foreach (var (angle, size) in new (float, float)[] { (30, 3), (350, 1), (10, 9), (10, 2) })
        {
            (hand.LocalAngles, ball.LocalScale) = (new(0, angle, 0), new(size, 1, 1));
            controller.SetDrivenKey(hand, DrivenAttribute.RotateY, ball, DrivenAttribute.ScaleX);
        }
        Assert.Equal([-10f, 10, 30], controller.drivenKeys![0].animationCurve!.Keys.ToArray().Select(key => MathF.Round(key.Time, 3)));

        var own = taker.Add<DrivenKeyController>();
        var document = RigDocument.FromText<DrivenKeySerializer>(DrivenKeySerializer.CreateFromController(controller)!.ToText(giver), taker)!;
        Assert.True(document.RebuildController(own));
        // 300 is read as -60, before the first key at -10, and 90 lies after the last one at 30.
        // Outside its keys the curve holds its end values, 1 and 3. Without the wrapping, 300
        // would give 3.
        foreach (var (angle, size) in new (float, float)[] { (300, 1), (10, 2), (90, 3) })
        {
            taker.FindChildByName("Hand")!.LocalAngles = new(0, angle, 0);
            own.Apply();
            Assert.Equal(size, taker.FindChildByName("Ball")!.LocalScale.X, 3);
        }
        Assert.True(controller.RemoveDrivenKey(hand, DrivenAttribute.RotateY, ball, DrivenAttribute.ScaleX));
        // Removing the only pair leaves nothing to write, and the serializer then returns null
        // instead of an empty document.
        Assert.Null(DrivenKeySerializer.CreateFromController(controller));
    }

    [Fact]
    public void Springs_come_to_the_bones_that_shall_swing()
    {
        var man = new Template("""
            <Object name="Man">
              <Object name="Skull"><SpringSphereCollider /></Object>
              <Object name="Curl"><Object name="End" localPosition="0,.1,0" /></Object>
              <Object name="Beard"><Object name="Tip" localPosition="0,-.1,0" /></Object>
            </Object>
            """, "test").Instantiate();
        // The third column is the strength, the eleventh names the pivot, and the collider's name
        // comes last. There his:SKULL finds the object Skull, so neither namespace nor letter case
        // matters.
        const string Text = "version,14\n[SpringBones]\nCurl,1,7,1,1,1,,1,1,1,Man,True,0,0,True,0,0,his:SKULL";
        Assert.True(DynamicsSetup.BuildFromRecordText(man, Text, new() { RequiredBones = ["Curl"] }));
        var curl = Assert.Single(man.FindAll<SpringBone>());
        Assert.Equal(("Curl", 7, "Skull"), (curl.Object.Name, curl.strength, Assert.Single(curl.sphereColliders).Object.Name));

        // The text knows nothing of a beard, which gets a usual spring.
        Assert.True(DynamicsSetup.BuildFromRecordText(man, Text, new() { RequiredBones = ["Beard"] }));
        // Curl stands in the text but not in RequiredBones, so the spring built on it before is
        // gone and the beard's is the only one left.
        var beard = Assert.Single(man.FindAll<SpringBone>());
        Assert.Equal(("Beard", new SpringBone().strength, "Beard_Pivot"), (beard.Object.Name, beard.strength, beard.pivotNode?.Name));

        // Both share what is made anew for the beard.
        Assert.True(DynamicsSetup.BuildFromRecordText(man, Text.Replace(",Man,", ",Beard_Pivot,"), new() { RequiredBones = ["Curl", "Beard"] }));
        Assert.Equal(["Beard_Pivot", "Beard_Pivot"], man.FindAll<SpringBone>().Select(bone => bone.pivotNode?.Name));
    }

    [Fact]
    public void A_rig_comes_back_to_bones_with_a_namespace_and_to_those_with_one_name()
    {
        var man = new Template("""
            <Object name="Man">
              <SpringManager />
              <Object name="his:Curl"><SpringBone /><Object name="End" localPosition="0,.1,0" /></Object>
              <Object name="Hat"><SpringSphereCollider /><LookAt /></Object>
              <Object name="Left"><Object name="Ribbon"><SpringBone /></Object></Object>
              <Object name="Right"><Object name="Ribbon"><SpringBone /></Object></Object>
            </Object>
            """, "test").Instantiate();
        var (curl, look) = (man.Find<SpringBone>()!, man.Find<LookAt>()!);
        (curl.strength, look.target, look.upTarget) = (7, curl.Transform, man.FindChildByName("Ribbon"));
        // Written while the strength is 7 and Hat still exists. Both are spoiled right afterwards,
        // so what is found after the rebuilding can only come from the text.
        string text = DynamicsSetup.BuildDynamicsSetupString(man);
        curl.strength = 1;
        look.Object.DestroyNow();
        Assert.True(DynamicsSetup.BuildFromRecordText(man, text));
        // The old LookAt was destroyed with its object and has to be looked up again. The variable
        // curl still holds the same component, whose strength goes from 1 back to 7 in place.
        look = man.Find<LookAt>()!;
        Assert.Equal((7, curl.Transform, "Left"), (curl.strength, look.target, look.upTarget?.Parent?.Name));
        Assert.Equal(3, man.FindAll<SpringBone>().Count);
    }

    [Fact]
    public void Hair_takes_over_how_somebody_else_swings_though_it_has_no_pivots()
    {
        var man = new Template("""
            <Object name="Man">
              <SpringManager />
              <Object name="Hair"><Object name="Curl"><SpringBone /><Object name="End" localPosition="0,.1,0" /></Object></Object>
            </Object>
            """, "test").Instantiate();
        Loop.Step();
        const string Text = "version,14\n[SpringBones]\nCurl,1,7,1,1,1,,1,1,1,Curl_Pivot,False,0,0,False,0,0\n[Pivots]\nCurl_Pivot,Hair,0,0,0";
        // No Curl_Pivot exists here, and with UpdateExistingOnly the bone takes Hair as its pivot
        // instead, which is both its own parent and the parent named under [Pivots].
        Assert.True(DynamicsSetup.BuildFromRecordText(man.FindChildByName("Hair")!.Object, Text, new() { UpdateExistingOnly = true }));
        var curl = man.Find<SpringBone>()!;
        Assert.Equal((7, "Hair"), (curl.strength, curl.pivotNode?.Name));
        const string Ball = "version,14\n[Colliders]\nBall,Hair,0,0,0,0,0,0,1,1,1,False,sp,.1\n[Components]\nBall,Tavit.LookAt,Z,Man,0,0,0,";
        // The target Man lies above the object that is built, so names are also looked up beyond
        // Hair and its children.
        Assert.True(DynamicsSetup.BuildFromRecordText(man.FindChildByName("Hair")!.Object, Ball));
        Assert.Equal(man.Transform, man.Find<LookAt>()?.target);
        // Nobody else moves it now.
        Assert.Single(man.FindAll<SpringManager>());
    }

    [Fact]
    public void A_skeleton_says_what_its_bones_are()
    {
        // A single tab or space parts the words. "Hips\tPelvis x" gives Pelvis and drops the x,
        // while the two spaces after Head leave an empty word between them, so Head gets an empty
        // name, which AllBones leaves out. The lower-case hips doesn't displace Pelvis, yet its
        // Other is still listed among the bones.
        var skeleton = SkeletonDefinition.LoadFromConfiguration("Hips\tPelvis x\r\nHead  Skull\nhips Other\n Spine Back \nUpperChest Chest")!;
        Assert.Equal(
            ("Pelvis", "", "Back", "Chest"),
            (skeleton.GetBoneName(HumanBone.Hips), skeleton.GetBoneName(HumanBone.Head), skeleton.BottomSpine, skeleton.TopSpine));
        Assert.Equal(["Pelvis", "Other", "Back", "Chest"], skeleton.AllBones);
        Assert.Null(SkeletonDefinition.LoadFromConfiguration(""));
        Assert.Equal("LeftHandPinky1", SkeletonDefinition.Usual.GetBoneName(HumanBone.LeftLittleProximal));
    }
}
