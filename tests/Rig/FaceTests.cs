using Tavit.Blush;

namespace Tests.Rig;

public class FaceTests : WorldTest
{
    static readonly Shader Plain = new("Hollenmark/Corvane/Face plain", """
        #property texture _BlushMap Clear
        #property float _BlushIntensity 0
        #pass Surface
        #vertex
        void main() { gl_Position = vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(1.0); }
        """);

    /// <summary>Two eyes in one mesh, and a node for their look.</summary>
    static (SceneObject Root, SkinnedRenderer Eyes, Transform Look) Face(bool limited)
    {
        var root = new SceneObject("Root");
        var eyes = new SceneObject("Eyes", root.Transform).Add<SkinnedRenderer>();
        eyes.Materials = [new(Plain, "skin"), new(Plain, "his_eye_l"), new(Plain, "his_eye_r")];
        var look = new SceneObject("C_3_C_FaceLook", new SceneObject("C_3_C_FaceLook_rot", root.Transform).Transform).Transform;
        root.Add<EyeLookNew>().eyeLookData = new() { applyLimitsToAnimation = limited };
        return (root, eyes, look);
    }

    [Theory]
    [InlineData(false, .03f)]
    [InlineData(true, .005f)]
    public void A_node_moves_the_pupils_in_their_own_slots(bool limited, float up)
    {
        var (_, eyes, look) = Face(limited);
        eyes.SlotValues(2).Set("_Light", 3f);
        look.LocalPosition = new(.0004f, .0002f, 0);
        Loop.Step();
        Vector4 offset = eyes.SlotValues(2).GetVector("g_UVOffsetScale");
        Assert.True(Vector4.Distance(new(-.06f, up, 1, 1), offset) < 1e-5f, $"{offset}");
        Assert.Equal(3, eyes.SlotValues(2).GetFloat("_Light"));
        Assert.False(eyes.SlotValues(0).Has("g_UVOffsetScale"));
    }

    [Fact]
    public void A_turned_highlight_comes_back_on_the_short_way()
    {
        var (root, eyes, _) = Face(limited: true);
        new SceneObject("C_3_L_FaceLook", root.Transform).Transform.LocalAngles = new(0, 0, -10);
        // He is halfway to looking at the player.
        new SceneObject("C_3_C_FaceLookTargetSwitch", root.Transform).Transform.LocalPosition = new(.005f, 0, 0);
        root.Get<EyeLookNew>()!.Initialize();
        Loop.Step();
        Assert.Equal(5, eyes.SlotValues(1).GetVector("g_UVRotation").X, 3);
    }

    [Fact]
    public void Eyes_follow_a_target_within_their_side()
    {
        var (root, eyes, _) = Face(limited: true);
        var look = root.Get<EyeLookNew>()!;
        (look.mode, look.lookAtTargetPosition) = (EyeLookNew.EyeLookMode.LookAtTarget, new(1, 0, 1));
        look.eyeLookData!.uMin = -.05f;
        Loop.Step();
        // A look 45 degrees aside asks for more than either eye can do.
        Assert.Equal(-.05f, eyes.SlotValues(1).GetVector("g_UVOffsetScale").X, 5);
        Assert.Equal(-.1f, eyes.SlotValues(2).GetVector("g_UVOffsetScale").X, 5);
        look.lookAtTargetPosition = new(1, 0, -1);
        Loop.Step();
        Assert.Equal(0, eyes.SlotValues(1).GetVector("g_UVOffsetScale").X, 5);
    }

    [Theory]
    [InlineData(.001f)]
    // Right on the lid's edge.
    [InlineData(0)]
    public void A_highlight_stays_below_the_lid(float height)
    {
        var place = new Vector2(0, height);
        Assert.True(EyeHighlightCollision.CheckForCollision([new(.01f, 0), new(-.01f, 0)], .002f, ref place));
        Assert.True(Vector2.Distance(new(0, -.002f), place) < 1e-6f, $"{place}");
    }

    [Fact]
    public void The_strongest_wish_says_what_he_looks_at()
    {
        var root = new SceneObject("Root");
        Transform camera = new SceneObject("camera").Transform, wish = new SceneObject("wish").Transform;
        foreach (string name in (string[])["C_3_C_FaceLookTargetSwitch", "C_3_C_FaceLookLocatorSwitch", "C_3_FaceLookLocator"])
            _ = new SceneObject(name, root.Transform);
        var eyes = root.Add<EyeLookNew>();
        root.Add<LookAtController>();
        var toggle = root.Add<AutoLookAtTargetToggle>();
        toggle.cameraTransform = camera;
        Assert.True(toggle.AutoAssignComponents());
        Loop.Step();
        toggle.cameraToggle!.LocalPosition = new(.002f, 0, 0);
        toggle.locatorToggle!.LocalPosition = new(.004f, 0, 0);
        Assert.Equal(toggle.locator, toggle.ComputeCurrentTarget(null));
        Assert.Equal(.4f, eyes.AnimationEyeLookProvider!.AutoLookAtBlendFunction(), 4);
        (toggle.overrideTarget, toggle.overrideValue) = (wish, .5f);
        Assert.Equal(wish, toggle.ComputeCurrentTarget(null));
        Assert.Equal(.5f, eyes.AnimationEyeLookProvider.AutoLookAtBlendFunction(), 4);
    }

    [Fact]
    public void The_head_follows_later_than_the_eyes()
    {
        var look = new SceneObject("Root").Add<LookAtController>();
        Loop.Step();
        look.LookAt(new Vector3(3, 0, 2.5f), 1);
        // Half a second passes before he turns his head.
        for (int i = 0; i < 28; i++) Loop.Step();
        Assert.Equal(default, look.CurrentVelocity);
        while (look.CurrentVelocity == default) Loop.Step(1 / 120f);
        Assert.Equal(.04917f, look.CurrentVelocity.Length(), 4);
        Assert.Equal(.00041f, look.CurrentLookPosition.X, 5);
    }

    [Fact]
    public void Spine_and_head_together_turn_no_further_than_to_the_target()
    {
        var man = new SceneObject("Man");
        var spine = new SceneObject("Spine1", new SceneObject("Reference", man.Transform).Transform).Transform;
        var head = new SceneObject("Head", spine).Transform;
        var look = man.Add<IKHeadLook>();
        (look.ikActive, look.lookTargetPosition) = (true, new(3, 0, 4));
        (look.lookAtWeight, look.bodyWeight, look.headWeight, look.clampWeight) = (1, .5f, 1, 0);
        Loop.Step();
        Assert.True(Vector3.Distance(new(.6f, 0, .8f), head.Forward) < 1e-3f, $"{head.Forward}");
    }

    [Fact]
    public void Eyes_still_move_when_the_head_stops_following()
    {
        var (root, eyes, gaze) = Face(limited: false);
        var look = root.Add<LookAtController>();
        Loop.Step();
        look.Enabled = false;
        gaze.LocalPosition = new(.0004f, 0, 0);
        Loop.Step();
        Assert.Equal(-.06f, eyes.SlotValues(1).GetVector("g_UVOffsetScale").X, 4);
    }

    [Fact]
    public void A_switch_reddens_the_cheeks()
    {
        var root = new SceneObject("Root");
        var face = new SceneObject("Face", root.Transform).Add<MeshRenderer>();
        face.Materials = [new(Plain)];
        root.Add<BlushController>().Initialize(forceFindBlushRenderers: true);
        var rigger = root.Add<BlushRigger>();
        rigger.BuildRig(root);
        rigger.BuildRig(root);
        var blush = Assert.Single(root.Transform.Children, child => child.Name == "H_3_BlushGrp");
        blush.Find("C_3_C_BlushSwitch_rot/C_3_C_BlushSwitch")!.LocalPosition = new(-.005f, 0, 0);
        Loop.Step();
        Assert.Equal(.5f, face.SlotValues(0).GetFloat("_BlushIntensity"), 4);
        root.Get<BlushController>()!.Enabled = false;
        Assert.Equal(0, face.SlotValues(0).GetFloat("_BlushIntensity"));
    }
}
