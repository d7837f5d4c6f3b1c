namespace Engine;

/// <summary>
/// Breaks Japanese lines as a typesetter would: never before a closing mark, a small kana or a long vowel, never after an opening
/// bracket, never within a Latin word; and where it can choose, after a phrase rather than within a word.
/// </summary>
public static class LineBreaker
{
    const string NeverFirst = ",)]｝、。）〕〉》」』】〙〗〟’”｠»ァィゥェォッャュョヮヵヶぁぃぅぇぉっゃゅょゎ‐゠–〜～ー?!！？‼⁇⁈⁉・:;.…‥％%々゛゜";
    const string NeverLast = "(（[｛〔〈《「『【〘〖〝‘“｟«";
    const string EndsSentence = "。！？!? 　", EndsPhrase = "、…", EndsQuote = "」』）";
    /// <summary>The cost of a break after a phrase; whatever costs more tears something apart.</summary>
    const float AfterPhrase = .2f, TornSilence = 3;
    const string Particles = "はがをにでともへのや";
    const float Forbidden = float.PositiveInfinity;
    /// <summary>The cost of a forbidden break where there is no other, and of a line that runs over the edge.</summary>
    const float LastResort = 100, TooLong = 100_000;
    /// <summary>Lines with room for more characters than this are read, not spoken, and are filled.</summary>
    const int LongestSpoken = 28;

    /// <summary>A mark whose right half is empty, as "。" is: at the end of a line that half needs no room.</summary>
    internal static bool IsEmptyRight(char c) => "、。，．）」』】〕〉》｝".Contains(c);

    internal static bool IsEmptyLeft(char c) => "（「『【〔〈《｛".Contains(c);

    /// <summary>Finds where the lines of one paragraph end.</summary>
    /// <param name="isTight">As few lines as possible; for texts that otherwise need too many.</param>
    /// <param name="ends">Gets the index after the last cluster of each line.</param>
    internal static void Break(ReadOnlySpan<TextCluster> text, float width, bool isTight, List<int> ends)
    {
        var previous = new int[text.Length + 1];
        // A player's own words may have no place to break: a cheer of thirty long vowels, say.
        if (!Fits(text, width, isTight, Forbidden, previous)) Fits(text, width, isTight, LastResort, previous);
        int first = ends.Count;
        for (int end = text.Length; end > 0; end = previous[end]) ends.Insert(first, end);
    }

    /// <param name="worst">No break costs more.</param>
    /// <param name="previous">Gets for each place where a line may end where it begins.</param>
    static bool Fits(ReadOnlySpan<TextCluster> text, float width, bool isTight, float worst, int[] previous)
    {
        int count = text.Length;
        bool isSpoken = count > 0 && width < LongestSpoken * text[0].Size;
        var best = new float[count + 1];
        Array.Fill(best, Forbidden);
        best[0] = 0;
        for (int start = 0; start < count; start++)
        {
            if (best[start] == Forbidden) continue;
            float length = 0;
            for (int end = start + 1; end <= count; end++)
            {
                length += text[end - 1].Width;
                float needed = length - text[start].EmptyLeft - text[end - 1].EmptyRight;
                bool isTooLong = needed > width + .01f;
                float between = end == count ? 0 : MathF.Min(CostBetween(text[end - 1].Last, text[end].First), worst);
                if (between == Forbidden) continue;
                if (end < count && EndsWithSilence(text[..end])) between = TornSilence;
                float cost = best[start] + Cost(needed / width, between, end == count, isTight, isSpoken) + (isTooLong ? TooLong : 0);
                if (cost < best[end]) (best[end], previous[end]) = (cost, start);
                if (isTooLong) break;
            }
        }
        return best[count] < TooLong;
    }

    static float Cost(float filled, float between, bool isLast, bool isTight, bool isSpoken)
    {
        float line = isTight ? 100 : 1, empty = MathF.Max(0, 1 - filled);
        // A last line of one or two characters looks lost.
        if (isLast) return line + (filled < .15f ? 1.5f : 0);
        // Speech ends its lines with its sentences, or else with phrases that fill more than half of them.
        if (isSpoken && between == 0) return line + empty * empty * 2;
        return line + empty * empty * 4 + (filled >= .5f ? 0 : isSpoken ? 1 : 2) + between + (isSpoken && between > AfterPhrase ? 3 : 0);
    }

    /// <summary>Dots that follow a sentence are the silence before the next one, and stay with it.</summary>
    static bool EndsWithSilence(ReadOnlySpan<TextCluster> text)
    {
        int end = text.Length;
        while (end > 0 && text[end - 1].Last == '…') end--;
        return end < text.Length && (end == 0 || EndsSentence.Contains(text[end - 1].Last));
    }

    /// <summary>How much a break hurts: nothing after a phrase, most within a word.</summary>
    static float CostBetween(char before, char after)
    {
        if (after is ' ' or '　') return Forbidden;
        if (before is ' ' or '　') return 0;
        if (after == '…' && EndsSentence.Contains(before)) return 0;
        if (NeverFirst.Contains(after) || NeverLast.Contains(before)) return Forbidden;
        var (left, right) = (KindOf(before), KindOf(after));
        if (left == Script.Latin && right == Script.Latin) return Forbidden;
        if (EndsSentence.Contains(before)) return 0;
        if (EndsPhrase.Contains(before)) return AfterPhrase;
        if (EndsQuote.Contains(before)) return right == Script.Hiragana ? 1.8f : AfterPhrase;
        if (right == Script.Other) return .3f;
        return (left, right) switch
        {
            (Script.Hiragana, Script.Hiragana) => before == 'を' ? .3f : Particles.Contains(before) && (before, after) != ('で', 'す') ? 1.8f : 3,
            // Polite words begin with a syllable that belongs to them.
            (Script.Hiragana, _) when before is 'ご' or 'お' => 3,
            (Script.Hiragana, _) => Particles.Contains(before) ? .3f : .8f,
            (Script.Katakana, Script.Katakana) => 5,
            (Script.Katakana, Script.Hiragana) or (Script.Kanji, Script.Hiragana) => 3,
            (Script.Kanji, Script.Kanji) => 3.5f,
            // A number and what it counts.
            (Script.Latin, Script.Kanji) => 3.5f,
            _ => 1.5f,
        };
    }

    enum Script { Other, Latin, Hiragana, Katakana, Kanji }

    static Script KindOf(char c) => c switch
    {
        >= '0' and <= '9' or >= 'A' and <= 'Z' or >= 'a' and <= 'z' or '\'' or '.' or ',' or '-' or '/' or '+' or '%' or '@' or '_' or ':'
            or >= '\u00C0' and <= '\u024F' => Script.Latin,
        >= 'ぁ' and <= 'ゟ' => Script.Hiragana,
        >= '゠' and <= 'ヿ' => Script.Katakana,
        >= '\u3400' and <= '\u9FFF' or '々' or '〆' or >= '\uD840' and <= '\uDFFF' => Script.Kanji,
        _ => Script.Other,
    };
}
