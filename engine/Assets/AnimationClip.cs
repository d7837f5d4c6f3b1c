namespace Engine;

/// <summary>
/// A recorded movement. Tracks name what they move by its path below the animator's object, so one clip fits every figure with the
/// same skeleton.
/// </summary>
public sealed class AnimationClip
{
    /// <summary>Within its set; several sets may have one of the same name.</summary>
    public string Name = "";
    /// <summary>Where it lies among the assets: markup names it by that.</summary>
    public string Path = "";
    /// <summary>Seconds.</summary>
    public float Length;
    public bool Loop;
    /// <summary>Turns, places and sizes of transforms, sampled at a steady rate.</summary>
    public PoseTrack[] Poses = [];
    /// <summary>Single values: blend shapes, interface fields, switches.</summary>
    public ValueTrack[] Values = [];
    public ClipEvent[] Events = [];

    /// <summary>
    /// Samples may go on after the end: a figure that a timeline holds there lives through these seconds again and again.
    /// </summary>
    public float Rest => Loop ? 0 : rest ??= Poses.Select(track => track.Seconds - Length).Where(seconds => seconds > ShortestRest).Append(0).Max();

    /// <summary>Less is rounding.</summary>
    const float ShortestRest = .2f;
    float? rest;

    public byte[] ToBytes()
    {
        var writer = new DataWriter();
        writer.Write(Name);
        writer.Write(Length);
        writer.Write(Loop);
        writer.Write(Poses.Length);
        foreach (var track in Poses)
        {
            writer.Write(track.Path);
            writer.Write(track.Rate);
            writer.WriteArray<Quaternion>(track.Rotations);
            writer.WriteArray<Vector3>(track.Positions);
            writer.WriteArray<Vector3>(track.Scales);
        }
        writer.Write(Values.Length);
        foreach (var track in Values)
        {
            writer.Write(track.Path);
            writer.Write(track.Property);
            writer.WriteArray(track.Curve.Keys);
        }
        writer.Write(Events.Length);
        foreach (var e in Events)
        {
            writer.Write(e.Time);
            writer.Write(e.Function);
            writer.Write(e.Text);
        }
        return writer.ToArray();
    }

    public static AnimationClip Read(ReadOnlyMemory<byte> data)
    {
        var reader = new DataReader(data);
        var clip = new AnimationClip { Name = reader.String(), Length = reader.Single(), Loop = reader.Bool() };
        clip.Poses = new PoseTrack[reader.Count()];
        for (int i = 0; i < clip.Poses.Length; i++)
        {
            clip.Poses[i] = new(reader.String(), reader.Single())
            {
                Rotations = reader.Array<Quaternion>(),
                Positions = reader.Array<Vector3>(),
                Scales = reader.Array<Vector3>(),
            };
        }
        clip.Values = new ValueTrack[reader.Count()];
        for (int i = 0; i < clip.Values.Length; i++) clip.Values[i] = new(reader.String(), reader.String(), new(reader.Array<CurveKey>()));
        clip.Events = new ClipEvent[reader.Count()];
        for (int i = 0; i < clip.Events.Length; i++) clip.Events[i] = new(reader.Single(), reader.String(), reader.String());
        return clip;
    }
}

/// <summary>
/// The local placement of one transform, <paramref name="Rate"/> samples a second from time 0. Channels that don't move hold one
/// sample; channels that the clip leaves alone hold none.
/// </summary>
public sealed record PoseTrack(string Path, float Rate)
{
    public Quaternion[] Rotations = [];
    public Vector3[] Positions = [];
    public Vector3[] Scales = [];

    public float Seconds => Rate > 0 ? (Math.Max(Rotations.Length, Math.Max(Positions.Length, Scales.Length)) - 1) / Rate : 0;

    public Quaternion TurnAt(float seconds) => Sample(Rotations, seconds * Rate, static (a, b, t) => Quaternion.Lerp(a, b, t));

    public Vector3 PositionAt(float seconds) => Sample(Positions, seconds * Rate, static (a, b, t) => Vector3.Lerp(a, b, t));

    public Vector3 ScaleAt(float seconds) => Sample(Scales, seconds * Rate, static (a, b, t) => Vector3.Lerp(a, b, t));

    static T Sample<T>(T[] samples, float place, Func<T, T, float, T> blend)
    {
        int index = (int)place;
        if (index >= samples.Length - 1) return samples[^1];
        return index < 0 ? samples[0] : blend(samples[index], samples[index + 1], place - index);
    }
}

/// <param name="Path">The object below the animator's; empty for the animator's own.</param>
/// <param name="Property">"blendShape.NAME" (0 to 1), or "Component.field" with ".x", ".a" and the like for parts of a value.</param>
public sealed record ValueTrack(string Path, string Property, Curve Curve);

/// <summary>Calls <paramref name="Function"/> of a component on the animator's object when the clip passes the time.</summary>
public readonly record struct ClipEvent(float Time, string Function, string Text);
