using DALU2.Live.Character;

namespace DALU2.Live.CameraShot;

/// <summary>Where parts of the performers, and what they hold, are at a moment of their dance, while all have the usual size.</summary>
public sealed class CameraShotCharacterBodyData
{
    public sealed class BodyTypeData
    {
        [Authored] public CharacterBodyType BodyType;
        [Authored] public Vector3 Position;
    }

    public sealed class CharacterData
    {
        [Authored] public int CharacterIndex;
        [Authored] public List<BodyTypeData> BodyTypeDatas = [];
        [Authored] public List<PropData> PropDatas = [];
    }

    public sealed class PropData
    {
        /// <summary>Among those of its performer.</summary>
        [Authored] public int PropIndex;
        [Authored] public Vector3 Position;
    }

    [Authored] public List<CharacterData> serializedData = [];

    /// <summary>The stage's origin for what isn't noted.</summary>
    public Vector3 GetCharacterBodyPosition(int characterIndex, CharacterBodyType bodyType) =>
        Find(characterIndex)?.BodyTypeDatas.Find(data => data.BodyType == bodyType)?.Position ?? default;

    public void SetCharacterBodyPosition(int characterIndex, CharacterBodyType bodyType, Vector3 position)
    {
        var his = FindOrAdd(characterIndex);
        his.BodyTypeDatas.RemoveAll(data => data.BodyType == bodyType);
        his.BodyTypeDatas.Add(new() { BodyType = bodyType, Position = position });
    }

    public Vector3 GetPropPosition(int characterIndex, int propIndex) =>
        Find(characterIndex)?.PropDatas.Find(data => data.PropIndex == propIndex)?.Position ?? default;

    public void SetPropPosition(int characterIndex, int propIndex, Vector3 position)
    {
        var his = FindOrAdd(characterIndex);
        his.PropDatas.RemoveAll(data => data.PropIndex == propIndex);
        his.PropDatas.Add(new() { PropIndex = propIndex, Position = position });
    }

    CharacterData? Find(int characterIndex) => serializedData.Find(data => data.CharacterIndex == characterIndex);

    CharacterData FindOrAdd(int characterIndex)
    {
        if (Find(characterIndex) is not { } found) serializedData.Add(found = new() { CharacterIndex = characterIndex });
        return found;
    }
}

/// <summary>Whom a camera frames at a moment of a shot, and how it goes along with their real sizes.</summary>
public sealed class CameraShotAngle
{
    /// <summary>Of the whole show.</summary>
    [Authored] public int Frame;
    /// <summary>Whom it frames, by their places in the branch.</summary>
    [Authored] public List<int> CharacterIndices = [];
    [Authored] public CharacterBodyType BodyType = CharacterBodyType.Head;
    [Authored] public CameraShotCharacterBodyData CameraShotCharacterBodyData = new();
    /// <summary>The angle's place in its clip, from 0 to 1.</summary>
    [Authored] public float ClipRate;

    /// <summary>Added for whatever size.</summary>
    [Authored] public Vector3 PositionOffset;
    /// <summary>How far the camera goes with them.</summary>
    [Authored] public float AdjustRate = 1;
    /// <summary>It only rises and sinks.</summary>
    [Authored] public bool HeightOnly;

    /// <summary>Of several heights, small performers' don't count.</summary>
    [Authored] public bool AdjustIfLarge;
    /// <summary>Small performers' heights count less than those of tall ones, which have this share.</summary>
    [Authored] public bool UseScaleWeight;
    [Authored] public float ScaleWeight = .7f;
    /// <summary>Each counts as much as is said here, in the order of those it frames.</summary>
    [Authored] public bool UseCharacterWeight;
    [Authored] public List<float> CharacterWeights = [];

    /// <summary>The camera steps back from tall performers and comes nearer to small ones.</summary>
    [Authored] public bool IsScaledByCharacter;
    /// <summary>Below 0 the mean size of all whom it frames counts.</summary>
    [Authored] public int ScaleTargetCharacterIndex = -1;
    /// <summary>It steps back further the more their sizes differ.</summary>
    [Authored] public bool IsScaledByScaleDiff;
    [Authored] public float ScaleDiffRate;

    /// <summary>The camera moves as at a neighbouring angle; the one before goes first.</summary>
    [Authored] public bool UsePreviousAngle, UseNextAngle;

    /// <summary>Where the camera is, for performers who keep to the edges of the picture.</summary>
    [Authored] public Vector3 CameraPosition;
    [Authored] public Quaternion CameraRotation = Quaternion.Identity;
    [Authored] public float CameraFieldOfView;

    /// <summary>How much each framed performer's height counts.</summary>
    public float[] ComputeCameraTargetHeightWeights(float[] scales)
    {
        float average = scales.Length == 0 ? 1 : scales.Average();
        return [.. scales.Select((scale, i) =>
        {
            if (AdjustIfLarge && scale < 1) return 0;
            float weight = !UseScaleWeight ? 1 : scale < average ? 1 - ScaleWeight : ScaleWeight;
            return UseCharacterWeight && i < CharacterWeights.Count ? weight * CharacterWeights[i] : weight;
        })];
    }
}
