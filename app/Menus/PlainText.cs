namespace Vemlo;

public static class PlainText
{
    /// <summary>What players write stands in texts that know tags, so its brackets become full-width ones, in the field as well.</summary>
    public static string KeepPlain(this TextField field, string text)
    {
        string plain = text.Replace('<', '＜').Replace('>', '＞');
        if (plain != text) field.SetSilently(plain);
        return plain;
    }
}
