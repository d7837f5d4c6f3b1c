using System.Text.RegularExpressions;

namespace Tavit.Legacy;

/// <summary>The older texts of an animation, which may stand in one file behind their lengths.</summary>
sealed record AnimData(string MorphString, string VisibleString, string CameraString)
{
    /// <summary>A file that holds a single text stands for each of them.</summary>
    public static AnimData Split(string text)
    {
        string[] lines = text.Split(['\r', '\n'], 5, StringSplitOptions.RemoveEmptyEntries);
        int start = text.IndexOf('@') + 1;
        if (lines.Length < 4 || lines[0] != "PXN_AnimData 1" || start == 0) return new(text, text, text);
        var parts = new string[3];
        for (int i = 0; i < 3; i++)
        {
            if (!TextRecordParsing.TryParse(lines[i + 1], out int length)) return new(text, text, text);
            if (length < 0 || length > text.Length - start) throw new FormatException("The text is shorter than it says.");
            parts[i] = text.Substring(start, length);
            start += length;
        }
        return new(parts[0], parts[1], parts[2]);
    }
}

/// <summary>
/// Reads older animation texts word by word. There are three, each with its length in frames and its frames in a second:
/// <code>
/// name "tea" duration 60 frameRate 30 objs 1 { "the mouth" { morphTargets 1 { "smile" { weightAnimation 2 { 0 0 30 1 } } } }
///
/// PXN_VisibleAnim 1 60 30
/// cup 2 0 1 30 0                        two keys: seen from frame 0 on, hidden from 30 on
///
/// PXN_CameraAnim 1 60 30
/// 2                                     so many places: frame, x, y, z
/// 0 0 0 0
/// 60 0 0 6
/// 1                                     where it looks, and what is up
/// 0 5 0 0 0 1 0
/// 1                                     the angle of view
/// 0 20
/// </code>
/// </summary>
public static partial class LegacyAnimationLoading
{
    const float LeastFrameRate = 1e-5f;

    /// <summary>Lists of keys stand word by word, with a single blank or line end between two of them.</summary>
    public static Queue<string> SplitEntries(string text) => new(text.TrimEnd().Split(' ', '\t', '\n'));

    /// <summary>Words and braces; a word in quotes may hold blanks.</summary>
    public static Queue<string> SplitWords(string text) => new(Words().Matches(text).Select(word => word.Value.Trim('"')));

    [GeneratedRegex("""
        "[^"]*"?|\S+
        """)]
    private static partial Regex Words();

    /// <returns>False when the text is of another kind or version.</returns>
    public static bool ParseHeader(this AnimationBase animation, Queue<string> entries, string headerName)
    {
        if (!entries.TryDequeue(out string? kind) || kind != headerName) return false;
        if (entries.DequeueInt() is not 1 and var version)
        {
            Log.Error($"対応されていないアニメーションバージョン（{version}）");
            return false;
        }
        animation.ReadTiming(entries.DequeueInt(), entries.DequeueFloat());
        return true;
    }

    public static void ReadTiming(this AnimationBase animation, int frameCount, float frameRate)
    {
        if (frameRate < LeastFrameRate) throw new FormatException($"アニメーション「{animation.Name}」のフレームレートは無効になっています！");
        animation.SetFrameCountAndRate(frameCount, frameRate);
    }

    /// <summary>A list begins with the number of its keys; each is a frame and what a value is made of.</summary>
    /// <param name="name">For messages.</param>
    public static List<KeyFrame<T>> ReadKeyFrames<T>(this Queue<string> entries, string name, Func<Queue<string>, T> readValue)
    {
        if (!entries.TryDequeue(out string? number) || !TextRecordParsing.TryParse(number, out int count))
            throw new FormatException($"{name}：キー数を取得できませんでした");
        var keys = new List<KeyFrame<T>>();
        while (keys.Count < count)
        {
            if (entries.Count < 2) throw new FormatException($"{name}の全てのキーを読み込めませんでした（{count}個の中、{keys.Count}個しか読み込めませんでした");
            try
            {
                keys.Add(new(entries.DequeueInt(), readValue(entries)));
            }
            catch (FormatException e)
            {
                throw new FormatException($"{name}のキー情報が間違っています", e);
            }
        }
        return keys;
    }

    /// <summary>A name, a count, and so many things behind a brace; the closing one is left to the caller.</summary>
    public static void ReadList(this Queue<string> words, string name, Action readItem)
    {
        words.Expect(name);
        int count = words.ReadInt();
        words.Expect("{");
        for (int i = 0; i < count; i++) readItem();
    }

    public static List<Vector3> ReadVectorList(this Queue<string> words, string name)
    {
        var vectors = new List<Vector3>();
        words.ReadList(name, () => vectors.Add(new(words.ReadFloat(), words.ReadFloat(), words.ReadFloat())));
        words.Expect("}");
        return vectors;
    }

    public static int ReadInt(this Queue<string> words) => words.TrySkipWord() ? 0 : words.DequeueInt();

    public static float ReadFloat(this Queue<string> words) => words.TrySkipWord() ? 0 : words.DequeueFloat();

    /// <summary>Where older tools had no number they wrote a word, such as "none": it counts as 0. A number with a mistake doesn't.</summary>
    static bool TrySkipWord(this Queue<string> words) => words.TryPeek(out string? word)
        && word is not ("{" or "}" or [>= '0' and <= '9' or '-' or '+' or '.', ..]) && words.TryDequeue(out _);

    public static void Expect(this Queue<string> words, string word)
    {
        if (!words.TryDequeue(out string? found) || found != word) throw new FormatException($"\"{word}\" is missing before \"{found}\".");
    }
}
