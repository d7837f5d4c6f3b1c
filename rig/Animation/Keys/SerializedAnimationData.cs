using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Tavit.Legacy;

/// <summary>What document and parts begin with.</summary>
abstract class SerializedBlock
{
    public string id = "";
    public int version;
    /// <summary>Frames.</summary>
    public int length;
    public float frameRate;

    public bool Is(string kind, int oldest, int newest) => id == kind && version >= oldest && version <= newest;
}

/// <summary>
/// Face, parts and camera of one animation in a JSON document. Lists of keys are flat: frame, value, frame, value. Its fields have the names that
/// stand in the document.
/// </summary>
sealed class SerializedAnimationData : SerializedBlock
{
    /// <summary>Weights of shapes, mesh by mesh.</summary>
    public sealed class SerializedBlendShapeAnimation : SerializedBlock
    {
        public ShapeData[] shapes = [];
    }

    public sealed class ShapeData
    {
        public string name = "";
        public NamedValues<float>[] targetValues = [];
    }

    public sealed class SerializedVisibleAnimation : SerializedBlock
    {
        public NamedValues<int>[] values = [];
    }

    public sealed class SerializedCameraAnimation : SerializedBlock
    {
        public string name = "";
        public CameraValues[] values = [];
    }

    public sealed class CameraValues
    {
        public string name = "";
        public CameraFrameData values = new();
    }

    public sealed class CameraFrameData
    {
        public int[] positionFrames = [], rotationFrames = [], rollFrames = [], fieldOfViewFrames = [];
        /// <summary>A rotation is where the camera looks and what is up for it.</summary>
        public float[] position = [], rotation = [], roll = [], fieldOfView = [];
    }

    public sealed class NamedValues<T>
    {
        public string name = "";
        public T[] values = [];

        /// <summary>A frame without a value doesn't count.</summary>
        public IEnumerable<(T Frame, T Value)> Keys => from pair in values.Chunk(2) where pair.Length == 2 select (pair[0], pair[1]);
    }

    static readonly JsonSerializerOptions Fields = new()
    {
        IncludeFields = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { TakeNullForMissing } },
    };

    public SerializedBlendShapeAnimation? blendShapeAnimation;
    public SerializedVisibleAnimation? visibleAnimation;
    public SerializedCameraAnimation? cameraAnimation;

    /// <returns>Null for any other text.</returns>
    public static SerializedAnimationData? FromJson(string text)
    {
        if (!text.StartsWith('{')) return null;
        try
        {
            var data = JsonSerializer.Deserialize<SerializedAnimationData>(text, Fields);
            return data?.Is("HM_AnimData", 2, 3) == true && data.AssignLengthAndFrameRate() ? data : null;
        }
        catch (JsonException e)
        {
            Log.Error($"An animation can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Some tools write "null" where there is nothing.</summary>
    static void TakeNullForMissing(JsonTypeInfo type)
    {
        foreach (var member in type.Properties)
        {
            if (member.Set is not { } set) continue;
            member.Set = (owner, value) =>
            {
                if (value is object?[] list && list.Contains(null)) throw new JsonException($"\"{member.Name}\" has an empty item.");
                if (value != null) set(owner, value);
            };
        }
    }

    /// <summary>The second version has these numbers only in its blocks, the third one may have them only once.</summary>
    bool AssignLengthAndFrameRate()
    {
        SerializedBlock[] blocks = [.. new SerializedBlock?[] { blendShapeAnimation, visibleAnimation, cameraAnimation }.OfType<SerializedBlock>()];
        if (version == 2 && blocks is [var first, ..]) (length, frameRate) = (first.length, first.frameRate);
        foreach (var block in blocks)
            if (block.frameRate <= 0) (block.length, block.frameRate) = (length, frameRate);
        return blocks.All(block => block.frameRate > 0);
    }
}
