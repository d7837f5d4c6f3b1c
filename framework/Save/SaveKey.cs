using System.Text;

namespace DaluFramework;

/// <summary>
/// What saved records are encrypted with. It keeps curious eyes off the file, not attackers: every copy of the game has it.
/// </summary>
public static class SaveKey
{
    /// <summary>32 lower-case letters and digits. With another text, records that were saved before can't be read.</summary>
    public static string Text { get; set; } = "k7w2xq9vemlo4n8c1trb6yd3hs5jf0ga";

    internal static byte[] Bytes => Encoding.UTF8.GetBytes(Text);
}
