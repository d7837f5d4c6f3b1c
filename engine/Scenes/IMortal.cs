namespace Engine;

/// <summary>Something that can be destroyed while others still hold a reference to it.</summary>
public interface IMortal
{
    bool IsAlive { get; }
}

public static class Mortals
{
    /// <summary>The thing itself, or null when there is none or it has been destroyed: <c>view.Alive()?.Refresh()</c>.</summary>
    public static T? Alive<T>(this T? thing) where T : class, IMortal => thing is { IsAlive: true } ? thing : null;
}
