namespace Content.Words;

static class Kana
{
    /// <summary>Both alphabets have the same order. Whatever isn't katakana stays as it is.</summary>
    public static string ToHiragana(string text) => string.Concat(text.Select(letter => letter is >= 'ァ' and <= 'ヶ' ? (char)(letter - 'ァ' + 'ぁ') : letter));
}
