/*
 * Checks the small parts that work on a face: tears, fangs, held and limited shapes, hidden eye
 * lines and the highlight of an eye. Each test hangs simple line meshes under a fresh root with
 * Add, sets shapes or switches, and lets Loop.Step run the components. Results are then read from
 * shape weights, places and the values of material slots, so a step must lie between a change and
 * its check.
 */
using Tavit.Costumes;

namespace Tests.Rig;

public class FaceDetailTests : WorldTest
{
    /// <summary>
    /// Declares the eye line property with a value of 0, so slots can be asked for it.
    /// </summary>
    static readonly Shader Plain = new("Plain face", """
        #property float _CharaLineDisableLeftSide 0
        #pass Surface
        #vertex
        void main() { gl_Position = vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(1.0); }
        """);

    readonly SceneObject root;

    public FaceDetailTests() => root = new("Root");

    /// <summary>A line along x, whose shapes move its far end up by 1, 2, ...</summary>
    SkinnedRenderer Add(string name, params string[] shapes)
    {
        var renderer = new SceneObject(name, root.Transform).Add<SkinnedRenderer>();
        renderer.Mesh = new() { Positions = [default, Vector3.UnitX], BlendShapes = [.. shapes.Select((s, i) => new BlendShape(s, [1], [new(0, i + 1, 0)]))] };
        renderer.Materials = [new(Plain, "skin")];
        return renderer;
    }

    [Fact]
    public void Tears_lie_on_copies_of_eyes_and_mouth()
    {
        var mouth = Add("M_Mth_B_Def", "a", "i");
        // The brows are there to be passed over: a single copy, that of the mouth, is expected
        // below.
        Add("M_Brw_B_Def");
        var material = new Material(Plain, "tears");
        material.Set("_Drop_Slide", 2f);
        var tears = NamidaController.BuildNamidaControllerAndFaceObjects(root, material);
        // Built again, they replace the first ones.
        tears.BuildNamidaFaceObjects();
        tears._Puddle_Opacity = .25f;
        mouth.SetShape(1, .5f);
        Loop.Step();
        var copy = Assert.Single(tears.GetNamidaObjects()).Get<SkinnedRenderer>()!;
        var values = copy.SlotValues(0);
        // The copy takes the mouth's weight and the tears' material. Its slot shows both a value
        // set on the material, 2, and one set on the controller, .25.
        Assert.Equal((material, .5f, 2, .25f), (copy.Materials[0], copy.GetShape(1), values.GetFloat("_Drop_Slide"), values.GetFloat("_Puddle_Opacity")));
        tears.areNamidaRenderersActive = false;
        Loop.Step();
        Assert.Equal((false, true), (copy.Enabled, mouth.Enabled));
        tears.DestroyNow();
        Loop.Step();
        // Destroying the controller must take the copy with it and leave the two faces that were
        // there before.
        Assert.Equal(["M_Mth_B_Def", "M_Brw_B_Def"], root.Transform.Children.Select(child => child.Name));
    }

    [Fact]
    public void Fangs_follow_the_mouth()
    {
        var mouth = Add("Mouth", "a");
        Transform near = new SceneObject("Near", root.Transform).Transform, far = new SceneObject("Far", root.Transform).Transform;
        far.LocalPosition = new(.9f, .1f, 0);
        var fangs = root.Add<FangConstraint>();
        // The empty entry and the repeated one are dropped, and the order of the rest is kept.
        fangs.Initialize(mouth, [far, null, near, far]);
        Assert.Equal([far, near], fangs.Fangs);
        mouth.SetShape(0, .5f);
        Loop.Step();
        // Far stood at (.9, .1), nearest to the vertex at (1, 0). It goes onto that vertex, which
        // half a shape lifts by .5, and its former distance is not kept.
        Assert.Equal((new Vector3(1, .5f, 0), default), (far.LocalPosition, near.LocalPosition));
    }

    [Fact]
    public void Shapes_are_held_limited_and_made_switches_by_name_and_number()
    {
        SkinnedRenderer face = Add("Face", "Smile"), teeth = Add("Teeth", "hide", "face.smile");
        // The name is compared without regard to case and also matches "face.smile", where it
        // follows a dot. The weight is in hundredths, so 80 becomes .8.
        root.Add<BlendShapeSetter>().SetTargetRecords([new() { targetName = "SMILE", targetWeight = 80 }], null);
        teeth.Object.Add<BlendShapeLimitter>().targetIndices = [1];
        teeth.Object.Add<HideTooth>();
        // The first shape works as a switch at one half: .5 stays and sets the cutoff to 2, while
        // .499 falls to 0 and sets it to .5.
        foreach (var (weight, kept, cutoff) in new[] { (.5f, .5f, 2f), (.499f, 0f, .5f) })
        {
            teeth.SetShape(0, weight);
            Loop.Step();
            Assert.Equal((kept, cutoff), (teeth.GetShape(0), teeth.SlotValues(0).GetFloat("_Cutoff")));
        }
        // Both shapes were given .8, but the limited one on the teeth stops at .5.
        Assert.Equal((.8f, .5f), (face.GetShape(0), teeth.GetShape(1)));
    }

    [Fact]
    public void An_eyes_line_comes_back_with_what_hid_it()
    {
        var face = Add("Face");
        var lines = root.Add<EyeLineController>();
        var patch = lines.linkedRenderer = Add("Patch");
        lines.disableLeftEyeLine = true;
        // The line is hidden while the linked patch is there and returns when its object goes
        // inactive, though the setting itself stays true.
        foreach (bool isThere in new[] { true, false })
        {
            patch.Object.Active = isThere;
            Loop.Step();
            Assert.Equal(isThere ? 1 : 0, face.SlotValues(0).GetInt("_CharaLineDisableLeftSide"));
        }
    }

    [Fact]
    public void An_eye_patch_on_a_stiff_head_still_hides_the_eyes_line()
    {
        var body = Make("<Object name='Body'> <Object name='MODEL' /> <Object name='Reference'><Object name='Head' /></Object> </Object>");
        var head = Make("""
            <Object name="Nilo">
              <Object id="Patch"> <MeshRenderer /> <EyeLineController disableLeftEyeLine="true" linkedRenderer="#Patch" /> </Object>
            </Object>
            """);
        head.Find<MeshRenderer>()!.Materials = [new(Plain, "skin")];
        // A stiff head's renderer is replaced by a skinned one here, so the link to the patch must
        // pass to the new renderer. Otherwise it would point at one that no longer exists.
        Costuming.ApplyCostume(head, body, null);
        var patch = body.Find<SkinnedRenderer>()!;
        foreach (bool isThere in new[] { true, false })
        {
            patch.Enabled = isThere;
            Loop.Step();
            Assert.Equal(isThere ? 1 : 0, patch.SlotValues(0).GetInt("_CharaLineDisableLeftSide"));
        }

        static SceneObject Make(string content) => new Template(content, "test").Instantiate();
    }

    [Fact]
    public void A_closing_lid_pushes_the_highlight_down()
    {
        var eye = Add("Eye");
        eye.Materials = [new(Plain, "eye_l")];
        var lid = Add("Lid", "close");
        lid.Mesh!.Positions = [new(-.01f, 0, 0), new(.01f, 0, 0)];
        lid.Mesh.BlendShapes = [new("close", [0, 1], [new(0, -.004f, 0), new(0, -.004f, 0)])];
        // Each frame's look starts at rest.
        root.Add<EyeLookNew>().mode = EyeLookNew.EyeLookMode.Override;
        var highlight = eye.Object.Add<EyeHighlightCollision>();
        (highlight.eyeRenderer, highlight.eyelidRenderer) = (eye, lid);
        (highlight.localHighlightInitialPosition, highlight.localEdgePoints) = (new(0, -.003f, 0), [new(.01f, 0, 5), new(-.01f, 0, 5)]);
        // At half weight the lid has come down .002 and at full weight .004, with the highlight at
        // -.003. The expected values fit a push of 15 per unit that begins when the edge is .002
        // above the highlight: 15 * .001 = .015, then 15 * .003 = .045.
        foreach (var (weight, pushed) in new[] { (0f, 0f), (.5f, -.015f), (1f, -.045f) })
        {
            lid.SetShape(0, weight);
            Loop.Step();
            Assert.Equal(pushed, eye.SlotValues(0).GetVector("g_UVHighlightOffset").Y, 5);
        }
    }
}
