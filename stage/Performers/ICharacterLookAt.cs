namespace DALU2.Live.Character;

/// <summary>Turns heads after each animation step. It adds itself to the <see cref="LiveCharacterManager"/> while it is enabled.</summary>
public interface ICharacterLookAt
{
    /// <summary>Switched off whenever another part of the show begins: its tracks say which performer looks at something.</summary>
    bool IsEnabled { get; set; }

    void Apply();

    /// <summary>Before the animation: heads go back to rest.</summary>
    void Reset();
}
