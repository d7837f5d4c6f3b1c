/*
 * Reads a line-based description of a figure: the first word of a line tells its kind, and Read
 * collects sizes, kits, mesh parts and extra bones from the rest in the order of the lines.
 */
using System.Globalization;

namespace Content.Costumes;

/// <summary>What the cast says about an instructor's figure beside his meshes.</summary>
sealed class FigureText
{
    public sealed record Part(string Mesh, string[] Materials);

    /// <param name="Position">In the figure's space.</param>
    public sealed record ExtraBone(string Name, string Parent, Vector3 Position);

    /// <summary>
    /// Both sizes stay 1 if the text has no line for them.
    /// </summary>
    public float BodySize { get; private set; } = 1;
    public float HeadSize { get; private set; } = 1;
    public List<string> Kits { get; } = [];
    public List<Part> Parts { get; } = [];
    public List<ExtraBone> Bones { get; } = [];

    public static FigureText Read(string text)
    {
        var figure = new FigureText();
        foreach (string line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] words = line.Split(' ');
            // Lines of other kinds are passed over, but a known one with too few words throws.
            switch (words[0])
            {
                case "reference": figure.BodySize = Number(words[1]); break;
                case "head": figure.HeadSize = Number(words[1]); break;
                case "kit": figure.Kits.Add(words[1]); break;
                // All words after the mesh are its materials, in order; there may be none.
                case "renderer": figure.Parts.Add(new(words[1], words[2..])); break;
                case "bone": figure.Bones.Add(new(words[1], words[2], new(Number(words[3]), Number(words[4]), Number(words[5])))); break;
            }
        }
        return figure;
    }

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
