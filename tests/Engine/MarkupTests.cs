/*
 * Checks that objects survive the trip through markup and that the brief form leaves out what
 * equals the defaults. Small private classes with [Authored] fields serve as specimens: a test
 * fills one, writes it, reads it back and compares. Scene objects travel by name, through one
 * function given to the writer and its inverse given to the reader.
 */
namespace Tests.Engine;

public sealed class MarkupTests : WorldTest
{
    [Flags]
    enum Sides { Left = 1, Right = 2 }

    /// <summary>
    /// Fields typed as Piece hold a Bead, so the text has to tell the concrete class, and the
    /// inherited value has to travel with it.
    /// </summary>
    abstract class Piece
    {
        [Authored] public float value;
    }

    sealed class Bead : Piece
    {
        [Authored] public string name = "";
    }

    sealed class Box
    {
        /// <summary>
        /// This default and that of numbers are not empty: an empty text or array lost in writing
        /// would come back as "usual" or [1].
        /// </summary>
        [Authored] public string text = "usual";
        [Authored] public Sides sides;
        [Authored] public Quaternion turn;
        [Authored] public Color color;
        [Authored] public int[] numbers = [1];
        [Authored] public List<string> words = [];
        [Authored] public Piece[] pieces = [];
        [Authored] public Piece? favourite;
        [Authored] public Curve? curve;
        [Authored] public Transform? place;
        [Authored] public List<Transform?> places = [];
    }

    [Fact]
    public void What_was_written_is_read_as_the_same()
    {
        SceneObject root = new("Root"), hand = new("Hand", root.Transform), thumb = new("big thumb", hand.Transform);
        var box = new Box
        {
            text = "", sides = Sides.Left | Sides.Right, turn = Turn.FromAngles(12, 123, -34), color = new(1.5f, 1 / 3f, 0), numbers = [], words = ["a b", ""],
            pieces = [new Bead { value = 3, name = "\"red\" & \n" }],
            favourite = new Bead { value = 1e-9f }, place = hand.Transform, places = [thumb.Transform, null],
            curve = new(new CurveKey(0, 1, 2, float.PositiveInfinity), new CurveKey(1, 2, 3, 4, WeightedMode.In, .2f)),
        };
        string text = Markup.Write(box, item => item.Name);
        var read = Markup.Read<Box>(text, "box", name => new[] { root, hand, thumb }.FirstOrDefault(item => item.Name == name));
        Assert.Equal((box.text, box.sides, box.turn, box.color), (read.text, read.sides, read.turn, read.color));
        Assert.Empty(read.numbers);
        Assert.Equal(box.words, read.words);
        Assert.Equal((3, "\"red\" & \n"), (read.pieces.Single().value, ((Bead)read.pieces[0]).name));
        Assert.Equal(1e-9f, Assert.IsType<Bead>(read.favourite).value);
        // The weights read for the first key are replaced by 1/3 before comparing, so only the
        // second key, with its .2, shows that a weight survives.
        Assert.Equal(box.curve.Keys[0], read.curve!.Keys[0] with { InWeight = 1 / 3f, OutWeight = 1 / 3f });
        Assert.Equal((3, WeightedMode.In, .2f), (read.curve.Keys[1].InTangent, read.curve.Keys[1].WeightedMode, read.curve.Keys[1].InWeight));
        Assert.Equal((hand.Transform, thumb.Transform, null), (read.place, read.places[0], read.places[1]));
        Assert.Equal(text, Markup.Write(read, item => item.Name));
    }

    sealed class Reel
    {
        [Authored] public float speed = 1;
        [Authored] public Bead pearl = new() { value = 2 };
        [Authored] public List<int> marks = [7];
        [Authored] public AnimationClip? clip;
    }

    [Fact]
    public void What_is_as_usual_need_not_be_written()
    {
        Assert.Equal("<Reel />", Markup.WriteBriefly(new Reel()));
        Assert.Equal("""<Reel marks="" clip="Shows/Unmade" />""", Markup.WriteBriefly(new Reel { marks = [], clip = new() { Path = "Shows/Unmade" } }));
        // Zero is what a new Bead has, but Reel's pearl starts with 2. If the zero were left out
        // as usual, reading would bring back 2.
        var read = Markup.Read<Reel>(Markup.WriteBriefly(new Reel { speed = 3, pearl = new() { value = 0 } }), "reel");
        Assert.Equal((3, 0), (read.speed, read.pearl.value));
        // The markup names no value, so the 2 set by Reel has to stay; a fresh Bead would have 0.
        Assert.Equal(2, Markup.Read<Reel>("<Reel> <pearl name='grey' /> </Reel>", "reel").pearl.value);
    }
}
