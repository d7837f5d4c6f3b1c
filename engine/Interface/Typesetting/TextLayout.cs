using System.Runtime.InteropServices;
using HarfBuzzSharp;

namespace Engine;

/// <summary>A character, or several that can't be parted, with the room it takes in units at the text's full size.</summary>
/// <param name="Place">Where it begins in the text as given, tags included.</param>
/// <param name="Start">Where it begins in the text as shown.</param>
/// <param name="EmptyRight">The part of the width that needs no room at the end of a line.</param>
readonly record struct TextCluster(int Place, int Start, char First, char Last, float Width, float EmptyLeft, float EmptyRight, float Size, int FirstGlyph,
    int GlyphCount);

/// <param name="X">From the cluster's left edge.</param>
readonly record struct TextGlyph(Typeface? Face, ushort Id, float X, float Y, float Size, string? Paint);

/// <summary>What a text asks of its layout.</summary>
/// <param name="LineHeight">In sizes of the type.</param>
/// <param name="Spacing">Added after each character, in sizes of the type.</param>
/// <param name="HasIcon">The first glyph has no face: it keeps the place of an icon.</param>
readonly record struct TextSettings(float Size, int Weight, float LineHeight, float Spacing, TextFit Fit, float AlignX, float AlignY, bool HasTags,
    bool HasIcon);

/// <summary>Shapes a text and breaks it into lines that fit a box. Shaping is done once; a new box only breaks anew.</summary>
sealed class TextLayout
{
    /// <summary>In sizes of the type.</summary>
    public const float IconSize = 1.15f, IconGap = .2f;

    /// <summary>From the baseline, where the type has them, to half the height of the characters around them.</summary>
    const float DotsRise = .33f;
    const float LeastScale = .6f, Ascent = .88f;
    // Texts appear character by character, so no two may melt into one glyph.
    static readonly Feature[] Features = [Feature.Parse("-liga"), Feature.Parse("-clig"), Feature.Parse("-dlig"), Feature.Parse("-calt")];
    static readonly HarfBuzzSharp.Buffer Buffer = new();
    static readonly TextMarkup Markup = new();
    readonly List<TextCluster> clusters = [];
    readonly List<TextGlyph> glyphs = [];
    readonly List<TextLine> lines = [];
    readonly List<int> paragraphs = [], ends = [];
    TextSettings settings;
    int length;
    char[] shown = [], written = [];

    public ReadOnlySpan<TextCluster> Clusters => CollectionsMarshal.AsSpan(clusters);

    public ReadOnlySpan<TextGlyph> Glyphs => CollectionsMarshal.AsSpan(glyphs);

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>How much the text was shrunk, 1 for not at all.</summary>
    public float Scale { get; private set; } = 1;

    /// <summary>Of the longest line, before any shrinking or breaking.</summary>
    public float NaturalWidth { get; private set; }

    /// <summary>The height of all lines as they are laid out.</summary>
    public float Height { get; private set; }

    public void SetText(string text, in TextSettings wanted)
    {
        settings = wanted;
        clusters.Clear();
        glyphs.Clear();
        paragraphs.Clear();
        Markup.Read(text, wanted.HasTags);
        if (wanted.HasIcon)
        {
            // It is a little larger than the letters and keeps a little distance.
            glyphs.Add(default);
            clusters.Add(new(0, 0, ' ', ' ', wanted.Size * (IconSize + IconGap), 0, 0, wanted.Size, 0, 1));
        }
        int count = length = Markup.Characters.Count;
        if (shown.Length < count) (shown, written) = (new char[count], new char[count]);
        Markup.Characters.CopyTo(written);
        for (int i = 0; i < count;)
        {
            if (Markup.Characters[i] == '\n')
            {
                paragraphs.Add(clusters.Count);
                i++;
            }
            else i = ShapeRun(i);
        }
        paragraphs.Add(clusters.Count);
        NaturalWidth = 0;
        for (int i = 0, first = 0; i < paragraphs.Count; first = paragraphs[i++])
            NaturalWidth = Math.Max(NaturalWidth, WidthOf(first, paragraphs[i]));
    }

    /// <summary>Breaks and shrinks the text for a box. Without a width nothing is broken.</summary>
    public void FitInto(Vector2 box)
    {
        Scale = 1;
        if (settings.Fit == TextFit.Overflow || box.X <= 0) BreakLines(float.PositiveInfinity, isTight: false);
        else if (settings.Fit == TextFit.Line && NaturalWidth * LeastScale <= box.X + .01f)
        {
            Scale = Math.Min(1, box.X / Math.Max(NaturalWidth, .01f));
            BreakLines(float.PositiveInfinity, isTight: false);
        }
        else
        {
            if (settings.Fit == TextFit.Line) Scale = LeastScale;
            BreakLines(box.X / Scale, isTight: false);
            if (IsTooHigh()) BreakLines(box.X / Scale, isTight: true);
            while (IsTooHigh() && Scale > LeastScale)
            {
                Scale = Math.Max(LeastScale, Scale - .05f);
                BreakLines(box.X / Scale, isTight: false);
                if (IsTooHigh()) BreakLines(box.X / Scale, isTight: true);
            }
        }
        Arrange(box);

        // The last line's own leading may stand over the edge.
        bool IsTooHigh() => box.Y > 0 && (lines.Count * LinePitch - (settings.LineHeight - 1) * settings.Size) * Scale > box.Y + .5f;
    }

    /// <summary>What stands on a line.</summary>
    public string TextOf(TextLine line)
    {
        if (line.End == line.First) return "";
        int start = clusters[line.First].Start, end = line.End < clusters.Count ? clusters[line.End].Start : length;
        return new string(written, start, end - start).TrimEnd('\n', ' ', '　');
    }

    /// <summary>The distance from the line's left edge to the character at a place in the text.</summary>
    public float XOf(int place)
    {
        float x = 0;
        foreach (var cluster in clusters)
        {
            if (cluster.Place >= place) break;
            x += cluster.Width;
        }
        return x * Scale;
    }

    /// <summary>The place in the text whose gap is nearest to a distance from the line's left edge.</summary>
    public int PlaceAt(float x, int end)
    {
        float left = 0;
        foreach (var cluster in clusters)
        {
            if (x < (left + cluster.Width / 2) * Scale) return cluster.Place;
            left += cluster.Width;
        }
        return end;
    }

    float LinePitch => settings.Size * settings.LineHeight;

    float WidthOf(int first, int end)
    {
        float width = 0;
        for (int i = first; i < end; i++) width += clusters[i].Width;
        return end > first ? width - clusters[end - 1].EmptyRight - clusters[first].EmptyLeft : 0;
    }

    void BreakLines(float width, bool isTight)
    {
        lines.Clear();
        for (int i = 0, first = 0; i < paragraphs.Count; first = paragraphs[i++])
        {
            int end = paragraphs[i];
            if (WidthOf(first, end) <= width + .01f)
            {
                lines.Add(new(first, end, 0, 0, WidthOf(first, end)));
                continue;
            }
            ends.Clear();
            LineBreaker.Break(Clusters[first..end], width, isTight, ends);
            int start = first;
            foreach (int next in ends)
            {
                int last = first + next;
                while (last > start + 1 && clusters[last - 1].First is ' ' or '　') last--;
                lines.Add(new(start, last, 0, 0, WidthOf(start, last)));
                start = first + next;
            }
        }
    }

    void Arrange(Vector2 box)
    {
        float pitch = LinePitch * Scale, size = settings.Size * Scale;
        Height = pitch * lines.Count;
        // Short of room, the first line's upper leading goes before its letters do.
        float top = (box.Y - Height) * settings.AlignY;
        for (int i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            float x = (box.X - line.Width * Scale) * settings.AlignX - (line.End > line.First ? clusters[line.First].EmptyLeft * Scale : 0);
            lines[i] = line with { X = x, Baseline = top + i * pitch + (pitch - size) / 2 + size * Ascent };
        }
    }

    /// <summary>Shapes what follows in one face, weight and size.</summary>
    int ShapeRun(int start)
    {
        var characters = Markup.Characters;
        var style = Markup.Styles[start];
        int weight = style.Weight > 0 ? style.Weight : settings.Weight, end = start;
        float size = style.Size > 0 ? style.Size : settings.Size;
        Typeface? face = null;
        while (end < characters.Count && characters[end] != '\n' && Markup.Styles[end] == style)
        {
            int length = char.IsHighSurrogate(characters[end]) ? 2 : 1;
            int codepoint = length == 2 ? char.ConvertToUtf32(characters[end], characters[end + 1]) : characters[end];
            var wanted = FindFace(ref codepoint, weight);
            if (face != null && wanted != face) break;
            face = wanted;
            shown[end] = length == 2 ? characters[end] : (char)codepoint;
            if (length == 2) shown[end + 1] = characters[end + 1];
            end += length;
        }
        Buffer.ClearContents();
        Buffer.AddUtf16(shown.AsSpan(start, end - start));
        Buffer.GuessSegmentProperties();
        Buffer.Direction = Direction.LeftToRight;
        face!.Shaping.Shape(Buffer, Features);
        Collect(face, start, end, size, style.Paint);
        return end;
    }

    void Collect(Typeface face, int start, int end, float size, string? paint)
    {
        var infos = Buffer.GetGlyphInfoSpan();
        var positions = Buffer.GetGlyphPositionSpan();
        float unit = size / face.Units;
        for (int i = 0; i < infos.Length;)
        {
            int first = i, cluster = (int)infos[i].Cluster;
            float width = 0, rise = shown[start + cluster] == '…' ? DotsRise * size : 0;
            int firstGlyph = glyphs.Count;
            for (; i < infos.Length && infos[i].Cluster == cluster; i++)
            {
                glyphs.Add(new(face, (ushort)infos[i].Codepoint, width + positions[i].XOffset * unit, positions[i].YOffset * unit + rise, size, paint));
                width += positions[i].XAdvance * unit;
            }
            int place = start + cluster, next = i < infos.Length ? start + (int)infos[i].Cluster : end;
            char given = Markup.Characters[place], last = Markup.Characters[next - 1];
            if (given != shown[place] && width < size)
            {
                // A narrow sign stands in the middle of its wide brother's place.
                for (int k = firstGlyph; k < glyphs.Count; k++) glyphs[k] = glyphs[k] with { X = glyphs[k].X + (size - width) / 2 };
                width = size;
            }
            AddCluster(new(Markup.Places[place], place, given, last, width + settings.Spacing * size,
                LineBreaker.IsEmptyLeft(given) ? size / 2 : 0, LineBreaker.IsEmptyRight(last) ? size / 2 : 0, size, firstGlyph, i - first));
        }
    }

    /// <summary>Between two brackets or marks the empty halves add up to a hole; one of them is enough.</summary>
    void AddCluster(TextCluster next)
    {
        if (clusters.Count > (paragraphs.Count > 0 ? paragraphs[^1] : 0))
        {
            var before = clusters[^1];
            bool isHole = before.EmptyRight > 0 && (next.EmptyLeft > 0 || next.EmptyRight > 0) || before.EmptyLeft > 0 && next.EmptyLeft > 0;
            if (isHole) clusters[^1] = before with { Width = before.Width - before.Size / 2, EmptyRight = 0 };
        }
        clusters.Add(next);
    }

    /// <summary>Full-width letters and signs that the type lacks are made from their narrow brothers.</summary>
    static Typeface FindFace(ref int codepoint, int weight)
    {
        var main = Typefaces.Main(weight);
        if (main.Has(codepoint)) return main;
        int brother = codepoint switch { '～' => '〜', >= '！' and <= '｝' => codepoint - '！' + '!', _ => 0 };
        if (brother == 0 || !main.Has(brother)) return Typefaces.For(codepoint, weight);
        codepoint = brother;
        return main;
    }
}
