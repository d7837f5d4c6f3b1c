namespace Content.Words;

static class Kana
{
    /// <summary>In each row a letter for each vowel.</summary>
    const string Rows =
        "あいうえお かきくけこ がぎぐげご さしすせそ ざじずぜぞ たちつてと だぢづでど なにぬねの はひふへほ ばびぶべぼ ぱぴぷぺぽ まみむめも らりるれろ ぁぃぅぇぉ ゃ　ゅ　ょ や　ゆ　よ わ　　　を ";

    /// <summary>Both alphabets have the same order. Whatever isn't katakana stays as it is.</summary>
    public static string ToHiragana(string text) => string.Concat(text.Select(letter => letter is >= 'ァ' and <= 'ヶ' ? (char)(letter - 'ァ' + 'ぁ') : letter));

    /// <summary>
    /// The first vowel of the last syllable: "ケッ" is an e, "しゃ" an a. "ー" is whatever came before it, and so is the う of "そう"; "ん" is none.
    /// </summary>
    public static char? VowelOf(ReadOnlySpan<string> syllables)
    {
        string kana = ToHiragana(syllables[^1]);
        char? before = syllables.Length > 1 ? VowelOf(syllables[..^1]) : null;
        if (kana[0] == 'ー' || (kana, before) is ("う", 'o') or ("い", 'e')) return before;
        int letter = kana.Length > 1 && "ゃゅょぁぃぅぇぉ".Contains(kana[1]) ? 1 : 0;
        return kana[letter] == 'ん' ? null : "aiueo"[Rows.IndexOf(kana[letter]) % 6];
    }
}
