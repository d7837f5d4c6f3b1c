using System.Globalization;

namespace Content.Motions;

/// <summary>Reads directions such as "down+.5fwd": a weighted sum of words.</summary>
static class Words
{
    /// <summary>These turn with the body.</summary>
    static readonly Dictionary<string, Vector3> Local = new()
    {
        ["fwd"] = Vector3.UnitZ, ["back"] = -Vector3.UnitZ, ["up"] = Vector3.UnitY, ["down"] = -Vector3.UnitY,
        ["out"] = Vector3.UnitX, ["in"] = -Vector3.UnitX,
    };

    /// <summary>These stay where they are, however the body lies.</summary>
    static readonly Dictionary<string, Vector3> World = new()
    {
        ["ahead"] = Vector3.UnitZ, ["behind"] = -Vector3.UnitZ, ["sky"] = Vector3.UnitY, ["floor"] = -Vector3.UnitY,
        ["away"] = Vector3.UnitX, ["across"] = -Vector3.UnitX,
    };

    /// <summary>-1 for the left side, 1 for the right one.</summary>
    public static int Sign(int side) => side == 0 ? -1 : 1;

    /// <summary>"out", "in", "away" and "across" depend on the side.</summary>
    public static Direction Read(string text, int side)
    {
        Direction sum = default;
        var flip = new Vector3(Sign(side), 1, 1);
        foreach (string part in text.Split('+'))
        {
            int letters = part.TakeWhile(c => char.IsDigit(c) || c is '.' or '-').Count();
            float amount = letters > 0 ? Number(part[..letters]) : 1;
            string word = part[letters..];
            if (Local.TryGetValue(word, out var direction)) sum.Local += direction * flip * amount;
            else if (World.TryGetValue(word, out direction)) sum.World += direction * flip * amount;
            else throw new FormatException($"\"{word}\" is no direction");
        }
        return sum;
    }

    /// <summary>"upper/lower"; a single direction is a straight limb.</summary>
    public static (Direction Upper, Direction Lower) ReadLimb(string text, int side)
    {
        string[] parts = text.Split('/');
        return (Read(parts[0], side), Read(parts[^1], side));
    }

    public static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number
        : throw new FormatException($"\"{text}\" is no number");
}
