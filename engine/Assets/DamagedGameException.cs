namespace Engine;

/// <summary>A file that came with the game is gone, or isn't what it was. Only getting it anew helps.</summary>
public sealed class DamagedGameException(string file, Exception? inner = null) : IOException($"\"{file}\" is missing or damaged.", inner)
{
    /// <summary>Did something fail because of that?</summary>
    public static bool IsBehind(Exception? e)
    {
        for (; e != null; e = e.InnerException)
            if (e is DamagedGameException) return true;
        return false;
    }
}
