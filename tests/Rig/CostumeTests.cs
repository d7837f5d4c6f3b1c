/*
 * Checks how a head and hair are put on a body, and how texture sets, mesh sets and sizes are laid
 * over a figure and taken off again. Body, Make and Triangle build figures from markup on one
 * shared Skeleton, so that body, hair and head have bones of the same names.
 * Costuming.ApplyCostume moves the parts over, points their references at the body's bones and
 * renames the body after the head. The emptied objects are gone only after the next Loop.Step, so
 * the tests step before they look for that.
 */
using Tavit.Costumes;

namespace Tests.Rig;

public class CostumeTests : WorldTest
{
    /// <summary>
    /// The slot {0} lies under the head bone, and string.Format fills it with the bones that a part
    /// brings along. The head is 1.5 high and its ancestors stand at zero, so places on it are easy
    /// to reckon.
    /// </summary>
    const string Skeleton = """
        <Object id="Reference"><Object id="Hips"><Object id="Spine"><Object id="Spine1"><Object id="Spine2"><Object id="Spine3"><Object id="Neck">
        <Object id="Head" localPosition="0,1.5,0"> <Object id="Skull"><SpringSphereCollider /></Object> {0} </Object>
        </Object></Object></Object></Object></Object></Object></Object>
        """;

    static SceneObject Make(string content) => new Template(content, "test").Instantiate();

    /// <summary>
    /// MODEL is the place that receives the head's renderers. A caller that passes its own content
    /// must include it if the costume is to succeed.
    /// </summary>
    static SceneObject Body(string content = "<Object name='MODEL' />") =>
        Make($"<Object name='Body'> <SpringManager /> <CharaAnimator /> {content} {string.Format(Skeleton, "")} </Object>");

    /// <summary>
    /// Gives one identity bind pose for each bone name. Without names the mesh has neither bones
    /// nor bind poses, like that of a stiff object.
    /// </summary>
    static Mesh Triangle(params string[] bones)
    {
        var mesh = new Mesh
        {
            Positions = [default, Vector3.UnitX, Vector3.UnitY], Indices = [0, 1, 2], Bones = bones, BindPoses = [.. bones.Select(_ => Matrix4x4.Identity)],
        };
        mesh.Changed();
        return mesh;
    }

    [Fact]
    public void A_stiff_head_is_bound_to_the_bodys_head_bone()
    {
        var body = Body();
        var head = Make("<Object name='Nilo'> <Object name='M_Mth_B_Def' localPosition='0,.1,0'><MeshRenderer sortingOrder='3' /></Object> </Object>");
        var mesh = head.Find<MeshRenderer>()!.Mesh = Triangle();
        var made = Costuming.ApplyCostume(head, body, null);
        // The body itself is returned, under the head's name, and no third object is made.
        Assert.Equal((body, "Nilo"), (made, made!.Name));
        var mouth = body.Transform.Find("MODEL/M_Mth_B_Def")!;
        // The plain renderer has become a skinned one with the head bone as its sole bone, so the
        // mouth follows the head. Its local place and sorting order must survive the exchange.
        var renderer = mouth.Object.Get<SkinnedRenderer>()!;
        Assert.Equal((new Vector3(0, .1f, 0), 3), (mouth.LocalPosition, renderer.SortingOrder));
        Assert.Equal([Costuming.FindHeadBone(body)], renderer.Bones);
        // The bound mesh is another object than the one given, because it carries a bind pose
        // which the given mesh lacks.
        Assert.NotSame(mesh, renderer.Mesh);
        Assert.Equal([Matrix4x4.Identity], renderer.Mesh!.BindPoses);
        Loop.Step();
        Assert.False(head.IsAlive);
    }

    [Fact]
    public void Without_a_place_for_the_head_nothing_changes()
    {
        // The body has no MODEL here. The refusal must come before anything is moved, renamed or
        // destroyed, so that both objects are still whole after a step.
        SceneObject body = Body(""), head = Make("<Object name='Nilo' />");
        Assert.Null(Costuming.ApplyCostume(head, body, null));
        Loop.Step();
        Assert.True(head.IsAlive && body.IsAlive && body.Name == "Body");
    }

    [Fact]
    public void Hair_grows_on_the_bodys_bones()
    {
        var body = Body();
        // The collider reference points at the Skull of the hair's own skeleton, which goes away
        // with the hair. It has to be led over to the Skull of the body.
        var hair = Make("<Object name='Hair'> <Object name='Locks'><SkinnedRenderer root='#Reference' /></Object> "
            + string.Format(
                Skeleton, "<Object name='Lock' localPosition='0,.1,0'><SpringBone sphereColliders='#Skull' /><Object name='End' localPosition='0,-.1,0' /></Object>")
            + "</Object>");
        hair.Find<SkinnedRenderer>()!.Mesh = Triangle("Head", "Lock");
        Costuming.ApplyCostume(Make("<Object name='Nilo' />"), body, hair);

        var head = Costuming.FindHeadBone(body)!;
        var spring = body.Find<SpringBone>()!;
        // Lock was missing on the body, so it moves under the body's head bone and keeps its local
        // place: 1.5 + .1 = 1.6.
        Assert.Equal((head, new Vector3(0, 1.6f, 0)), (spring.Transform.Parent, spring.Transform.Position));
        Assert.Equal([head, spring.Transform], body.Find<SkinnedRenderer>()!.Bones);
        Assert.Equal([head.Find("Skull")!.Object.Get<SpringSphereCollider>()!], spring.sphereColliders);
        // The spring bone came with the hair, so the body's manager must have taken it into its
        // list for it to be moved.
        Assert.Same(spring, Assert.Single(body.Get<SpringManager>()!.springBones));
        Loop.Step();
        Assert.False(hair.IsAlive);
    }

    [Fact]
    public void Two_men_on_one_stage_wear_their_own_hair()
    {
        var stage = new SceneObject("Stage").Transform;
        for (int i = 0; i < 2; i++)
        {
            SceneObject body = Body(), hair = Make($"<Object name='Hair'> <Object name='Locks'><SkinnedRenderer /></Object> {string.Format(Skeleton, "")} </Object>");
            // Both figures hang under one parent and have bones of the same names. A search that
            // began above the body would give the second man's hair the first man's head bone.
            body.Transform.SetParent(stage);
            hair.Transform.SetParent(stage);
            hair.Find<SkinnedRenderer>()!.Mesh = Triangle("Head");
            Costuming.ApplyCostume(Make("<Object name='Nilo' />"), body, hair);
            Assert.Equal([Costuming.FindHeadBone(body)], body.Find<SkinnedRenderer>()!.Bones);
        }
    }

    [Fact]
    public void Constraints_and_driven_keys_of_hair_mean_the_bodys_bones()
    {
        var body = Body();
        var hair = Make("""
            <Object name="Hair">
              <ConstraintController> <pointConstraints>
                <TavitPointConstraint constrainedObject="#Lock" targets="#Spine #Neck" />
              </pointConstraints> </ConstraintController>
              <DrivenKeyController> <drivenKeys>
                <DrivenKey driver="#Head" driverAttribute="TranslateY" driven="#Tip" drivenAttribute="TranslateX">
                  <animationCurve> <Key time="0" value="0" in="2" out="2" /> <Key time="2" value="4" in="2" out="2" /> </animationCurve>
                </DrivenKey>
              </drivenKeys> </DrivenKeyController>
            """ + string.Format(Skeleton, "<Object id='Lock'><Object id='Tip' /></Object>") + "</Object>");
        Costuming.ApplyCostume(Make("<Object name='Nilo' />"), body, hair);
        Transform head = Costuming.FindHeadBone(body)!, neck = head.Parent!, hairLock = head.Find("Lock")!;
        // Moving the neck on the body after the costume shows which skeleton the constraint reads,
        // as the hair's own neck stays at zero.
        neck.LocalPosition = new(2, 0, 0);
        Loop.Step();
        Assert.False(hair.IsAlive);
        // Lock is halfway between Spine at 0 and Neck at 2, hence 1. The curve is a line of slope
        // 2, so the head's height of 1.5 gives Tip an x of 3.
        Assert.Equal((new Vector3(1, 0, 0), 3), (hairLock.Position, hairLock.Find("Tip")!.LocalPosition.X));
    }

    [Fact]
    public void A_head_with_its_own_skeleton_takes_the_bodys_and_brings_what_that_lacks()
    {
        var body = Body("<Object name='MODEL' /> <FangMarker />");
        // The fang starts inactive and outside the skeleton. On this body, which has a FangMarker,
        // it must end up active under the head bone.
        var head = Make("<Object name='Nilo'> <FangConstraint mouthRenderer='#Mouth' fangs='#Fang' /> <Object id='Mouth'><SkinnedRenderer /></Object> "
            + "<Object id='Fang' active='false' /> " + string.Format(Skeleton, "<Object name='Jaw' />") + "</Object>");
        var mouth = head.Find<SkinnedRenderer>()!;
        mouth.Mesh = Triangle("Head", "Jaw");
        Costuming.ApplyCostume(head, body, null);
        Loop.Step();
        var bone = Costuming.FindHeadBone(body)!;
        // Head exists on both sides, so the body's bone takes its place; Jaw exists in the head's
        // skeleton alone and is carried over.
        Assert.Equal([bone, bone.Find("Jaw")], mouth.Bones);
        Assert.Equal(body.Transform.Find("MODEL"), mouth.Transform.Parent);
        Assert.True(bone.Find("Fang")!.Object.IsActive);
    }

    static TextureSet Wear(string property, Texture texture, string material = "cloth") => new()
    {
        MaterialEntries = [new() { materialName = material, textureEntries = [new() { propertyName = property, texture = texture }] }],
    };

    [Fact]
    public void The_last_texture_set_counts()
    {
        var root = new SceneObject("Root");
        var renderer = root.Add<MeshRenderer>();
        // The sets name the material "cloth". "Cloth (own)" must match it in spite of the capital
        // and the addition, and "skin" must stay untouched.
        renderer.Materials = [new(Shader.Find("Sprite"), "skin"), new(Shader.Find("Sprite"), "Cloth (own)")];
        TextureSet first = Wear("_A", Texture.White), second = Wear("_A", Texture.Black);
        // Two entries for one material in the same set add up, so _B remains visible when the
        // second set covers _A alone.
        first.MaterialEntries = [.. first.MaterialEntries, .. Wear("_B", Texture.Gray).MaterialEntries];
        first.ApplyTo(root);
        second.ApplyTo(root);
        Loop.Step();
        Assert.Equal((Texture.Black, Texture.Gray), (renderer.SlotValues(1).GetTexture("_A"), renderer.SlotValues(1).GetTexture("_B")));
        Assert.Null(renderer.SlotValues(0).GetTexture("_A"));
        // ApplyTo put this component on the root. It remembers the sets in order, so removing the
        // later one uncovers the earlier one's texture, and removing both leaves the slot without
        // a value.
        var setter = root.Get<TextureSetter>()!;
        setter.RemoveSet(second);
        Loop.Step();
        Assert.Equal(Texture.White, renderer.SlotValues(1).GetTexture("_A"));
        setter.RemoveSet(first);
        Loop.Step();
        Assert.Null(renderer.SlotValues(1).GetTexture("_A"));
    }

    [Fact]
    public void Mesh_sets_give_back_what_they_replaced()
    {
        var root = Body("<Object name='MODEL'><Object name='Shirt'><MeshRenderer /></Object></Object>");
        var shirt = root.Find<MeshRenderer>()!;
        Mesh own = shirt.Mesh = Triangle(), one = Triangle(), two = Triangle();
        // The second name has a path in front that does not exist here, yet it must find the same
        // renderer by its last part.
        MeshSet first = new([new() { rendererName = "Shirt", mesh = one }]), second = new([new() { rendererName = "Other/Shirt", mesh = two }]);
        var setter = new MeshSetter();
        setter.AddSet(root, first);
        setter.AddSet(root, second);
        Assert.Same(two, shirt.Mesh);
        setter.RemoveSet(second);
        Assert.Same(one, shirt.Mesh);
        // The mesh to give back is the one from before the first set, not the one that the latest
        // set replaced.
        setter.ClearSets();
        Assert.Same(own, shirt.Mesh);
    }

    [Fact]
    public void Sizes_keep_hips_and_floor_in_place()
    {
        var root = Body();
        Transform reference = root.Transform.Find("Reference")!, hips = reference.Find("Hips")!;
        hips.LocalPosition = new(.1f, .8f, .2f);
        var scaler = root.Add<CharaScaler>();
        scaler.SetScalerData(new() { scaleEntries = [new() { name = "Reference", localScale = new(.9f) }] });
        scaler.Apply();
        // At a size of .9 the hips would slide from (.1, .2) to (.09, .18) on the floor plane, so
        // the reference moves by the missing (.01, .02). Its height stays 0, which keeps the feet
        // on the floor.
        Assert.True(Vector3.Distance(new(.01f, 0, .02f), reference.LocalPosition) < 1e-6f);
        // Other sizes take the place of all of these.
        scaler.SetScalerData(new() { scaleEntries = [new() { name = "Hips", localScale = new(2) }] });
        scaler.Apply();
        Assert.Equal((1, 2), (reference.LocalScale.X, hips.LocalScale.X));
        scaler.Enabled = false;
        // Switching the component off takes back both size and shift at once, without another
        // Apply.
        Assert.Equal((Vector3.One, default), (reference.LocalScale, reference.LocalPosition));
    }
}
