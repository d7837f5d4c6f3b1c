using Tavit.Legacy;

namespace Tavit;

/// <summary>
/// What moves beside the body of an animation: its face, its parts, its camera. All of them are read from one kind of document, or from older
/// texts of their own.
/// </summary>
public abstract class AnimationBase : DataAsset, ITextAsset
{
    /// <summary>Seconds by which it may be shorter or longer than the body's clip, which needn't end with a frame.</summary>
    public const float LengthTolerance = .05f;

    public int frameCount { get; private set; }

    /// <summary>Seconds.</summary>
    public float length { get; private set; }

    public float frameRate { get; private set; } = 30;

    public CurveWrap wrapMode;

    public void SetFrameCountAndRate(int count, float rate) => (frameCount, length, frameRate) = (count, count / rate, rate);

    /// <summary>The frame that is seen at a time: never one that is still to come, but in floats its own time may be a trifle short of it.</summary>
    public int RoundTimeToFrame(float time) => (int)MathF.Floor(frameRate * time + .001f);

    /// <summary>Files may be called "who@name_X" for what the clip calls "name".</summary>
    public static string GetFixedName(string originalName, string suffix)
    {
        string name = originalName.Split('@') is [_, var second, ..] ? second : originalName;
        return name.EndsWith(suffix, StringComparison.Ordinal) ? name[..^suffix.Length] : name;
    }

    /// <summary>How the animation is called when it comes from a file of this name.</summary>
    protected virtual string NameFromFile(string fileName) => fileName;

    public bool LoadFromTextAsset(string assetName, string assetText)
    {
        Name = NameFromFile(assetName);
        return LoadFromString(assetText);
    }

    public bool LoadFromString(string text)
    {
        if (SerializedAnimationData.FromJson(text) is { } document) return LoadFromSerializedAnimation(document);
        try
        {
            return LoadFromLegacyString(AnimData.Split(text));
        }
        catch (FormatException e)
        {
            Log.Error($"<b>{Name}</b> : {e.Message}");
            return false;
        }
    }

    internal abstract bool LoadFromSerializedAnimation(SerializedAnimationData document);

    /// <exception cref="FormatException">The text is broken.</exception>
    internal abstract bool LoadFromLegacyString(AnimData texts);
}
