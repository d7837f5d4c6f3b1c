namespace Tavit.Legacy;

/// <summary>When the parts of a figure can be seen: things in his hand, his headset.</summary>
public sealed class OnOffPartsAnimation : AnimationBase
{
    /// <summary>In place of a value: the part stays as it is.</summary>
    public const int NoValue = -1;

    (string Name, AnimationChannelInt Channel)[] animationChannels = [];

    public IEnumerable<string> ChannelNames => animationChannels.Select(channel => channel.Name);

    /// <returns>0 for off, <see cref="NoValue"/> for a part that it says nothing about, everything else for on.</returns>
    public int GetValueAtTime(int channel, float time) =>
        animationChannels[channel].Channel.GetValueAtFrame(RoundTimeToFrame(time), frameCount, wrapMode, NoValue);

    protected override string NameFromFile(string fileName) => GetFixedName(fileName, "_P");

    internal override bool LoadFromSerializedAnimation(SerializedAnimationData document)
    {
        if (document.visibleAnimation is not { } block || !block.Is("HM_VisibleAnim", 2, 2)) return false;
        SetFrameCountAndRate(block.length, block.frameRate);
        animationChannels = [.. block.values.Select(part =>
            (part.name, new AnimationChannelInt(part.Keys.Select(key => new KeyFrame<int>(key.Frame, key.Value)))))];
        return true;
    }

    internal override bool LoadFromLegacyString(AnimData texts)
    {
        var entries = LegacyAnimationLoading.SplitEntries(texts.VisibleString);
        if (!this.ParseHeader(entries, "PXN_VisibleAnim")) return false;
        var channels = new List<(string, AnimationChannelInt)>();
        while (entries.Count > 1)
        {
            string name = entries.Dequeue();
            channels.Add((name, new(entries.ReadKeyFrames(name, ObjectBuilder.DequeueInt))));
        }
        animationChannels = [.. channels];
        return true;
    }
}
