namespace DALU2.Live.Character;

/// <summary>Where a limb should go.</summary>
/// <param name="Hint">Towards this elbow or knee bend; without one they bend as the animation has it.</param>
public readonly record struct LimbTarget(Vector3 Position, Quaternion Rotation, Vector3? Hint = null);

/// <summary>A limb of a performer, as the animation has posed it.</summary>
/// <param name="CharacterIndex">His place in the branch.</param>
/// <param name="End">His hand or foot.</param>
/// <param name="Root">Where it begins: shoulder or hip.</param>
public readonly record struct Limb(TimelineBranch Branch, int CharacterIndex, CharacterView View, Transform End, Transform Root, bool IsRight)
{
    public float Scale => View.CurrentBodyScale;

    public float FloorHeight => LiveStageObjectManager.Instance.GetFloorHeight(CharacterIndex);

    /// <returns>Null when there is no such performer, or he has no such limb.</returns>
    public static Limb? Find(TimelineBranch branch, int characterIndex, CharacterIKSetting.CharacterBodyType bodyType)
    {
        if (branch.CharacterManager.GetCharacterView(characterIndex) is not { } view) return null;
        var (end, root) = bodyType switch
        {
            CharacterIKSetting.CharacterBodyType.RightHand => (CharacterBodyType.RightHand, CharacterBodyType.RightUpperArm),
            CharacterIKSetting.CharacterBodyType.LeftFoot => (CharacterBodyType.LeftFoot, CharacterBodyType.LeftUpperLeg),
            CharacterIKSetting.CharacterBodyType.RightFoot => (CharacterBodyType.RightFoot, CharacterBodyType.RightUpperLeg),
            _ => (CharacterBodyType.LeftHand, CharacterBodyType.LeftUpperArm),
        };
        return view.GetBodyTransform(end) is { } hand && view.GetBodyTransform(root) is { } shoulder ? new(branch, characterIndex, view, hand, shoulder,
            bodyType is CharacterIKSetting.CharacterBodyType.RightHand or CharacterIKSetting.CharacterBodyType.RightFoot) : null;
    }
}

/// <summary>
/// Knows where a limb has to go so that it meets the same thing as in the dance, although its owner is taller or smaller than those for whom
/// the dance was made. Places that it names are those of the dance.
/// </summary>
public abstract class CharacterIKSetting
{
    /// <summary>The limbs that can reach.</summary>
    public enum CharacterBodyType { LeftHand = 0, RightHand = 1, LeftFoot = 2, RightFoot = 3 }

    public abstract LimbTarget ComputePositionAndRotation(in Limb limb);

    /// <summary>0 leaves the limb to the animation.</summary>
    public virtual float ComputeWeightMultiplier(in Limb limb) => 1;

    public virtual float ComputeHintWeightMultiplier(in Limb limb) => 1;

    /// <summary>A change that is given for each tenth of difference, to one side or the other.</summary>
    protected static Vector3 Adjust(float scaleRate, Vector3 smaller, Vector3 larger)
    {
        float tenths = (scaleRate - 1) / .1f;
        return tenths > 0 ? larger * tenths : smaller * -tenths;
    }

    protected static float Adjust(float scaleRate, float smaller, float larger) => Adjust(scaleRate, new Vector3(smaller), new Vector3(larger)).X;
}
