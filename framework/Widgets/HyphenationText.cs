using System.Text;

namespace DaluFramework;

/// <summary>
/// Breaks its lines itself, as Japanese is set: no closing mark, small kana or long vowel begins a line, and no opening bracket ends one.
/// </summary>
public sealed class HyphenationText : Text
{
    const string UnavailableAsFirstCharas = ",)]｝、。）〕〉》」』】〙〗〟’”｠»ァィゥェォッャュョヮヵヶぁぃぅぇぉゃゅょゎ‐゠–〜～ー?!！？‼⁇⁈⁉・:;。.";
    const string UnavailableAsLastCharas = "(（[｛〔〈《「『【〘〖〝‘“｟«";

    /// <summary>Nothing else may break or shrink what it has broken.</summary>
    public HyphenationText() => Fit = TextFit.Overflow;

    public override string Value
    {
        get => base.Value;
        set
        {
            base.Value = value.Replace("\\n", "\n");
            FormatCurrentText();
        }
    }

    public void FormatCurrentText() => base.Value = FormatText(base.Value);

    protected override void OnResized() => FormatCurrentText();

    public static bool IsUnavailableAsFirstChara(char c) => UnavailableAsFirstCharas.Contains(c);

    public static bool IsUnavailableAsLastChara(char c) => UnavailableAsLastCharas.Contains(c);

    /// <summary>How wide the text would be on one line.</summary>
    public float CalculatePreferredWidth(string text) => WidthOf(text);

    /// <summary>The text with a break at the end of each line. Breaks that it has already stay.</summary>
    public string FormatText(string text)
    {
        float width = Rectangle.Size.X;
        var lines = new List<string>();
        foreach (string paragraph in text.Split('\n'))
        {
            var line = new StringBuilder();
            foreach (char c in paragraph)
            {
                line.Append(c);
                if (line.Length == 1 || CalculatePreferredWidth(line.ToString()) <= width) continue;
                // A bracket goes down with what it opens, unless it stands alone on the line already.
                int moved = line.Length > 2 && IsUnavailableAsLastChara(line[^2]) ? 2 : 1;
                if (moved == 1 && (IsUnavailableAsFirstChara(c) || IsUnavailableAsLastChara(line[^2]))) continue;
                lines.Add(line.ToString(0, line.Length - moved));
                line.Remove(0, line.Length - moved);
            }
            if (line.Length > 0) lines.Add(line.ToString());
        }
        return string.Join('\n', lines);
    }
}
