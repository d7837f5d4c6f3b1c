namespace Content.Words;

/// <summary>Says whether a text fits its box on the screen, with the rules by which speech is broken into lines.</summary>
public static class TextFit
{
    const string MayNotBegin = "、。！？』」）ー…っゃゅょッャュョ　";

    /// <param name="width">In full-width characters.</param>
    /// <returns>How many lines the text takes. Line breaks are written as the two characters "\n".</returns>
    public static int CountLines(string text, float width) => text.Split(@"\n").Sum(part => Lines(part, width));

    static int Lines(string text, float width)
    {
        int lines = 1;
        while (true)
        {
            int end = 0;
            for (float x = 0; end < text.Length && (x += WidthOf(text[end])) <= width; end++) { }
            if (end == text.Length) return lines;
            // Better after a mark, if that leaves the line more than half full; never before a mark.
            int mark = text.LastIndexOfAny(['、', '。', '！', '？', '　'], end - 1) + 1;
            if (mark < text.Length && !MayNotBegin.Contains(text[mark]) && text[..mark].Sum(WidthOf) > width / 2) end = mark;
            else while (end > 1 && MayNotBegin.Contains(text[end])) end--;
            text = text[end..].TrimStart('　');
            lines++;
        }
    }

    static float WidthOf(char character) => char.IsAscii(character) ? .66f : 1;
}
