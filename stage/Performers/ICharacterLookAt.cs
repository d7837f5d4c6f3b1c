namespace DALU2.Live.Character;

/// <summary>Turns heads after each animation step. It adds itself to the <see cref="LiveCharacterManager"/> while it is enabled.</summary>
public interface ICharacterLookAt
{
    void Apply();

    /// <summary>Before the animation: heads go back to rest.</summary>
    void Reset();
}
