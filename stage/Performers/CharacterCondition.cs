/*
 * Decides whether a rule applies to a performer, by his size, character or costume or by those of
 * another one. Match joins a list of conditions with And or Or and asks each through IsMet, which
 * looks the performers up by index in the given CharacterManager. Nothing is kept between calls,
 * so the answer follows the performers as they are at that moment.
 */
namespace DALU2.Live.Character;

/// <summary>The numbers stand in authored data.</summary>
public enum CharacterConditionType
{
    Always = 0,
    LargerThanThreshold = 10,
    LargerThanOtherCharacter = 20,
    IsTargetCharacter = 50,
    IsTargetCostume = 60,
    OtherCharacterIsLargerThanThreshold = 80,
    OtherCharacterIsTargetCharacter = 90,
    OtherCharacterIsTargetCostume = 100,
}

public enum CharacterConditionLogicType { And = 0, Or = 1 }

/// <summary>Something on which a rule for a performer depends.</summary>
public interface ICharacterCondition
{
    bool IsMet(CharacterManager performers, int index);
}

/// <summary>Something about a performer, or about another one.</summary>
public sealed class CharacterCondition : ICharacterCondition
{
    [Authored] public CharacterConditionType Condition;
    [Authored] public bool ReverseCondition;
    [Authored] public int OtherCharacterIndex;
    [Authored] public float Threshold = 1;
    [Authored] public string TargetCharacterName = "";
    [Authored] public string TargetCostumeName = "";

    /// <param name="reverse">Turns the result of several conditions round; a single one has its own switch for that.</param>
    public static bool Match<T>(List<T> conditions, CharacterConditionLogicType logic, bool reverse,
        CharacterManager performers, int index) where T : ICharacterCondition
    {
        // No conditions means no restriction: the answer is true even with reverse set.
        if (conditions.Count == 0) return true;
        if (conditions.Count == 1) return conditions[0].IsMet(performers, index);
        // And starts at true and one unmet condition makes it false; Or starts at false and one
        // met condition makes it true. With And, one met and one unmet give false, which reverse
        // turns into true.
        bool isOr = logic == CharacterConditionLogicType.Or, result = !isOr;
        foreach (var condition in conditions)
            if (condition.IsMet(performers, index) == isOr) result = isOr;
        return result != reverse;
    }

    public bool IsMet(CharacterManager performers, int index)
    {
        // Returns before ReverseCondition is read, so Always can't be turned round.
        if (Condition == CharacterConditionType.Always) return true;
        CharacterView? own = performers.GetCharacterView(index), other = performers.GetCharacterView(OtherCharacterIndex);
        // When the performer asked about is missing, the comparison is false, and ReverseCondition
        // makes that true. Equal size isn't larger either: at Threshold 1, a scale of 1 gives
        // false, reversed true.
        return ReverseCondition != Condition switch
        {
            CharacterConditionType.LargerThanThreshold => own?.CurrentBodyScale > Threshold,
            CharacterConditionType.LargerThanOtherCharacter => own?.CurrentBodyScale > other?.CurrentBodyScale,
            CharacterConditionType.IsTargetCharacter => Is(own?.Costume.CharacterName, TargetCharacterName),
            CharacterConditionType.IsTargetCostume => Is(own?.Costume.CostumeName, TargetCostumeName),
            CharacterConditionType.OtherCharacterIsLargerThanThreshold => other?.CurrentBodyScale > Threshold,
            CharacterConditionType.OtherCharacterIsTargetCharacter => Is(other?.Costume.CharacterName, TargetCharacterName),
            CharacterConditionType.OtherCharacterIsTargetCostume => Is(other?.Costume.CostumeName, TargetCostumeName),
            _ => false,
        };

        static bool Is(string? name, string wanted) => wanted.Equals(name, StringComparison.OrdinalIgnoreCase);
    }
}
