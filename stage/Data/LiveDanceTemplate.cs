using DALU2.Live.Character;

namespace DALU2;

/// <summary>What a dance expects of its performers and props, and how its tracks find them.</summary>
public sealed class LiveDanceTemplate : DataAsset
{
    public sealed class CharacterAnimatorBinding
    {
        /// <summary>Beginning of the names of his tracks.</summary>
        [Authored] public string track = "";
        /// <summary>The group in which they stand; none for those at the top.</summary>
        [Authored] public string group = "";
        /// <summary>The performer, and his clothes, for whom the motions were made.</summary>
        [Authored] public string defaultCharacterAsset = "", defaultCostumeAsset = "default";

        public bool IsOriginalCharacter(LiveCostumeSet costume) => defaultCharacterAsset.Equals(costume.CharacterName, StringComparison.OrdinalIgnoreCase);

        public bool IsOriginalCostume(LiveCostumeSet costume) => defaultCostumeAsset.Equals(costume.CostumeName, StringComparison.OrdinalIgnoreCase);
    }

    public sealed class PropAnimatorBinding
    {
        [Authored] public string track = "", group = "";
    }

    /// <summary>Chooses tracks with a label for a performer who meets conditions.</summary>
    public sealed class BindTrackSetting
    {
        [Authored] public int characterIndex;
        [Authored] public List<BindTrackCondition> conditions = [];
        [Authored] public CharacterConditionLogicType conditionLogicType;
        [Authored] public bool reverseCondition;
        [Authored] public string targetTrackLabel = "";
    }

    /// <summary>A track that was made for this dance.</summary>
    public sealed class CreateTrackSetting
    {
        /// <summary>As in "Group/Track".</summary>
        [Authored] public string trackPath = "";
        /// <summary>It moves its target only within its clips.</summary>
        [Authored] public bool isOverrideTrack;
    }

    [Authored] public string displayName = "";
    [Authored] public Vector3 stageOffset;
    /// <summary>Places with a headset; all when it isn't said.</summary>
    [Authored] public int[]? intercomPositions;
    [Authored] public List<CharacterAnimatorBinding> characterBindings = [];
    [Authored] public List<PropAnimatorBinding> propBindings = [];
    [Authored] public List<BindTrackSetting> bindTrackSettings = [];
    [Authored] public List<CreateTrackSetting> createTrackSettings = [];
    /// <summary>How far each performer's eyes move.</summary>
    [Authored] public EyeLookData[] eyeLookDatas = [];
}
