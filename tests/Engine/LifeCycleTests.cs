/*
 * Pins down when the engine calls a component's hooks, what a copy or a template carries over, and
 * how mistakes in markup are reported. Writer notes each hook with the name of its object in the
 * static Diary. Told returns those notes as one line and empties the Diary, so each call covers
 * only what happened since the last. Creating and enabling happen inside the call that causes
 * them, while starting, updating and destroying wait for Loop.Step. The constructor clears the
 * Diary because the tests share it.
 */
namespace Tests.Engine;

public sealed class LifeCycleTests : WorldTest
{
    static readonly List<string> Diary = [];

    public LifeCycleTests() => Diary.Clear();

    /// <summary>
    /// Tag is authored and Made is not, which is the difference that the test of copies relies on.
    /// The hooks write the object's name, so two writers can be told apart by their objects.
    /// </summary>
    public class Writer : Component
    {
        [Authored] public string Tag = "";
        public List<int> Made = [];

        protected override void OnCreated() => Diary.Add($"created {Object.Name}");
        protected override void OnEnabled() => Diary.Add($"enabled {Object.Name}");
        protected override void OnStarted() => Diary.Add($"started {Object.Name}");
        protected override void OnUpdate() => Diary.Add($"update {Object.Name}");
        protected override void OnLateUpdate() => Diary.Add($"late {Object.Name}");
        protected override void OnDisabled() => Diary.Add($"disabled {Object.Name}");
        protected override void OnDestroyed() => Diary.Add($"destroyed {Object.Name}");
    }

    /// <summary>
    /// Has the hooks of Writer and differs only in its order numbers, so its place in the Diary
    /// shows what they do.
    /// </summary>
    [Runs(Update = UpdateOrder.PerformersEarly, Late = LateOrder.Performers)]
    public sealed class Early : Writer;

    /// <summary>
    /// Throws in each update, to show that the other components still get their turn.
    /// </summary>
    public sealed class Failing : Component
    {
        protected override void OnUpdate() => throw new InvalidOperationException("on purpose");
    }

    static string Told()
    {
        string told = string.Join(", ", Diary);
        Diary.Clear();
        return told;
    }

    [Fact]
    public void A_component_is_created_inside_the_call_and_started_before_its_first_frame()
    {
        new SceneObject("a").Add<Writer>();
        Assert.Equal("created a, enabled a", Told());
        Loop.Step();
        Assert.Equal("started a, update a, late a", Told());
    }

    /// <summary>
    /// The method runs up to its await at once and goes on inside Loop.Step, after the updates of
    /// that frame. The new component therefore misses the update, but it is started before its
    /// first late update.
    /// </summary>
    [Fact]
    public void What_comes_with_the_end_of_a_wait_has_started_before_it_is_seen()
    {
        async void AddLater()
        {
            await Frames.Next();
            new SceneObject("a").Add<Writer>();
        }
        AddLater();
        Loop.Step();
        Assert.Equal("created a, enabled a, started a, late a", Told());
    }

    [Fact]
    public void An_inactive_object_is_created_but_starts_only_when_switched_on()
    {
        // The child is active itself, but its parent isn't, so it is created without being
        // enabled.
        var parent = new SceneObject("parent") { Active = false };
        new SceneObject("child", parent.Transform).Add<Writer>();
        Loop.Step();
        Assert.Equal("created child", Told());
        parent.Active = true;
        Assert.Equal("enabled child", Told());
        // Switched off before a frame came, the child was enabled and disabled without ever being
        // started.
        parent.Active = false;
        Loop.Step();
        Assert.Equal("disabled child", Told());
        parent.Active = true;
        Loop.Step();
        // The start that was put off comes now, and OnCreated isn't called a second time.
        Assert.Equal("enabled child, started child, update child, late child", Told());
    }

    [Fact]
    public void Frames_follow_the_order_numbers_and_outlive_a_failing_component()
    {
        // Early is added last and still comes first, so the order numbers decide and not the order
        // of adding. The failing component comes before the normal one, which is updated all the
        // same.
        new SceneObject("failing").Add<Failing>();
        new SceneObject("normal").Add<Writer>();
        new SceneObject("early").Add<Early>();
        // The first frame brings the "started" notes, which are thrown away so that only a plain
        // frame is compared.
        Loop.Step();
        Diary.Clear();
        Loop.Step();
        Assert.Equal("update early, update normal, late early, late normal", Told());
    }

    [Fact]
    public void What_is_destroyed_is_found_until_the_updates_end_and_is_none_afterwards()
    {
        var thing = new SceneObject("thing");
        var writer = thing.Add<Writer>();
        Loop.Step();
        Diary.Clear();
        thing.Destroy();
        // Destroy only marks the object: it is still found here and takes part in one more frame
        // before its last two hooks run.
        Assert.Same(writer, Scene.Active.Find<Writer>());
        Loop.Step();
        Assert.Equal("update thing, late thing, disabled thing, destroyed thing", Told());
        // The variable still refers to the component, so a plain comparison wouldn't show that it
        // is gone; Alive gives null for it.
        Assert.Null(writer.Alive());
        Assert.Null(Scene.Active.Find<Writer>(inactive: true));
    }

    public sealed class Link : Component
    {
        [Authored] public Writer? Inner, Outer;
        /// <summary>
        /// Not authored, so a copy gets the object from its own initializer.
        /// </summary>
        public object Own = new();
    }

    [Fact]
    public void A_copy_takes_over_authored_fields_and_points_into_itself()
    {
        var outside = new SceneObject("outside").Add<Writer>();
        var original = new SceneObject("original");
        var inner = new SceneObject("inner", original.Transform).Add<Writer>();
        inner.Tag = "kept";
        inner.Made.Add(1);
        // Inner points below the object that is copied and Outer away from it. The copy must turn
        // the first to its own child and leave the second as it is.
        var link = original.Add<Link>();
        (link.Inner, link.Outer) = (inner, outside);

        var copy = original.Copy().Get<Link>()!;

        Assert.Equal("kept", copy.Inner!.Tag);
        Assert.NotSame(inner, copy.Inner);
        Assert.Same(copy.Object.Transform, copy.Inner.Transform.Parent);
        // Made held a number in the original. The copy starts with an empty list of its own, not
        // with a shared one.
        Assert.Empty(copy.Inner.Made);
        Assert.Same(outside, copy.Outer);
        Assert.NotSame(link.Own, copy.Own);
    }

    [Fact]
    public void A_template_exists_as_a_whole_before_anything_in_it_is_created()
    {
        // The link names an object that comes after it in the markup, so the reference can be
        // resolved only once the whole tree exists.
        var template = new Template("""
            <Object name="view">
              <LifeCycleTests.Link Inner="#late" />
              <Object id="late"> <LifeCycleTests.Writer Tag="x" /> </Object>
            </Object>
            """.Replace("LifeCycleTests.", "Tests.Engine.LifeCycleTests."), "view.xml");
        var view = template.Instantiate();
        Assert.Equal("x", view.Get<Link>()!.Inner!.Tag);
        // Both hooks ran within Instantiate, without a frame.
        Assert.Equal("created late, enabled late", Told());
    }

    [Fact]
    public void A_template_that_contains_itself_is_a_mistake_like_others()
    {
        var pack = new AssetPack();
        // The template names itself as its content. Instantiate must notice this and throw, as
        // endless nesting would overflow the stack, which can't be caught in .NET.
        pack.Add("Snake", AssetType.Markup, "<Object>\n<Template src='Snake'/></Object>"u8.ToArray());
        Resources.Replace(pack);
        Assert.StartsWith("Snake:", Assert.Throws<MarkupException>(() => Resources.Load<Template>("Snake")!.Instantiate()).Message);
    }

    /// <summary>
    /// Each \n in the markup moves the mistake down a line, so two of them before &lt;Link&gt; give
    /// "view.xml:3". The last case leaves an element open, and only the start of its message is
    /// compared.
    /// </summary>
    [Theory]
    [InlineData("<Object>\n <Nonsense/>\n</Object>", "view.xml:2: Nothing is called <Nonsense>.")]
    [InlineData("<Object>\n <Link Inner='#x'/>\n</Object>", "view.xml:2: Nothing here has the id \"x\".")]
    [InlineData("<Object>\n\n <Link Iner='#x'/></Object>", "view.xml:3: Link has no authored member \"Iner\".")]
    [InlineData("<Object LocalScale='1,2'/>", "view.xml:1: LocalScale=\"1,2\": 3 numbers are needed.")]
    [InlineData("<Object>\n<MeshRenderer>\n <Materials> <Material/> </Materials> </MeshRenderer></Object>",
        "view.xml:3: A Material can't be written here, only named.")]
    [InlineData("<Object>\n<Object>\n</Object>", "view.xml:")]
    public void Mistakes_in_markup_name_file_and_line_and_leave_nothing_behind(string markup, string message)
    {
        // The count of roots must be the same after the failure, so a tree that was half built
        // can't stay in the scene.
        int before = Scene.Active.Roots.Count;
        var mistake = Assert.Throws<MarkupException>(() => new Template(markup, "view.xml").Instantiate());
        Assert.StartsWith(message, mistake.Message);
        Assert.Equal(before, Scene.Active.Roots.Count);
    }
}
