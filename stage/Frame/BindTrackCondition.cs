/*
 * Compares the costume of the performer at one place with a wanted character or costume name, and
 * can turn the answer round.
 */
using DALU2.Live.Character;

namespace DALU2.Live;

public enum BindTrackConditionType { IsTargetCharacter = 0, IsTargetCostume = 10 }

/// <summary>Binds a track only while a certain performer, or costume, has this place.</summary>
public sealed class BindTrackCondition : ICharacterCondition
{
    [Authored] public int CharacterIndex;
    [Authored] public BindTrackConditionType Condition;
    [Authored] public bool ReverseCondition;
    [Authored] public string TargetCharacterName = "", TargetCostumeName = "";

    public bool IsMet(CharacterManager performers, int index)
    {
        var costume = performers.GetCharacterView(CharacterIndex)?.Costume;
        var (name, wanted) = Condition == BindTrackConditionType.IsTargetCharacter ? (costume?.CharacterName, TargetCharacterName)
            : (costume?.CostumeName, TargetCostumeName);
        // The case of letters doesn't matter. An empty place gives a null name, which equals
        // nothing: not met, or met when reversed.
        return ReverseCondition != wanted.Equals(name, StringComparison.OrdinalIgnoreCase);
    }
}
