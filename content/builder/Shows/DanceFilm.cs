using System.Xml.Linq;
using DALU2.Live;
using DALU2.Live.CameraShot;
using DALU2.Live.Character;
using Engine;
using static System.FormattableString;

namespace Content.Shows;

/// <summary>How a dance is filmed: shots of two or four bars, each a slow flight past those whom it frames.</summary>
/// <param name="bodyOf">Where a part of somebody's body is at a second of the song, everybody having the usual size.</param>
sealed class DanceFilm(int people, AssetPack pack, string folder, Func<int, double, CharacterBodyType, Vector3> bodyOf)
{
    static readonly CharacterBodyType[] Noted = [CharacterBodyType.Hip, CharacterBodyType.Head];

    /// <param name="From">Metres from those whom it frames.</param>
    /// <param name="LookAt">The height of the picture's middle.</param>
    /// <param name="Lens">Degrees from top to bottom.</param>
    readonly record struct Flight(Vector3 From, Vector3 To, float LookAt, float Lens);

    static readonly Flight[] Groups =
    [
        new(new(-1.5f, 1.3f, 6.4f), new(1.5f, 1.4f, 6.1f), 1, 31), new(new(0, 3.1f, 7.2f), new(0, 1.4f, 5.6f), 1, 31),
        new(new(-1.6f, .75f, 5.2f), new(-.8f, .8f, 5.8f), .95f, 31), new(new(1.4f, 1.3f, 5.9f), new(.8f, 1.2f, 5.6f), .95f, 32),
    ];

    static readonly Flight[] Portraits =
    [
        new(new(.5f, 1.45f, 2.3f), new(.15f, 1.4f, 2.1f), 1.3f, 28), new(new(-.7f, 1.05f, 2.6f), new(-.3f, 1.2f, 2.4f), 1.15f, 30),
        new(new(1, .7f, 2.9f), new(.6f, .9f, 2.7f), 1.05f, 30),
    ];

    readonly XElement way = new("clips"), shots = new("clips");
    int count;

    /// <summary>Everybody who is there.</summary>
    public void Gather(double start, double seconds, int variant) =>
        Shoot(start, seconds, Groups[variant % Groups.Length], [.. Enumerable.Range(0, people)], CharacterBodyType.Hip);

    /// <summary>One of them from near.</summary>
    public void Portray(double start, double seconds, int who, int variant) =>
        Shoot(start, seconds, Portraits[variant % Portraits.Length], [who], CharacterBodyType.Head);

    void Shoot(double start, double seconds, Flight flight, int[] framed, CharacterBodyType part)
    {
        var middle = framed.Aggregate(Vector3.Zero, (sum, i) => sum + bodyOf(i, start, CharacterBodyType.Hip) / framed.Length) with { Y = 0 };
        // More people need more room; one is seen from the outside, so that nobody stands before him.
        var away = framed.Length > 1 ? new Vector3(1, 1, .85f + .05f * people) : new(middle.X < -.1f ? -1 : 1, 1, 1);
        Vector3 from = middle + flight.From * away, to = middle + flight.To * away, seen = middle with { Y = flight.LookAt };
        string clip = $"{folder}/Camera/{++count}";
        pack.Add(clip, AssetType.Clip, new AnimationClip
        {
            Name = "Shot", Length = 1, Poses = [new("", 1) { Positions = [from, to], Rotations = [Turn.Look(seen - from), Turn.Look(seen - to)] }],
            Values = [new("", "Camera.FieldOfView", Curve.Constant(0, 1, flight.Lens))],
        }.ToBytes());
        var flying = ShowTrack.Clip(start, seconds, new(nameof(AnimationClipAsset), new XAttribute(nameof(AnimationClipAsset.Clip), clip)));
        flying.Add(new XAttribute("timeScale", 1 / seconds));
        way.Add(flying);
        shots.Add(ShowTrack.Clip(start, seconds, new(nameof(CameraShotTimelineClip), new XElement(nameof(CameraShotTimelineClip.CameraShot),
            new XElement(nameof(CameraShot.CameraShotAngles), Angle(start, 0), Angle(start + seconds, 1))))));

        XElement Angle(double time, int rate) => new(nameof(CameraShotAngle),
            new XAttribute(nameof(CameraShotAngle.Frame), (int)Math.Round(time * 60)), new XAttribute(nameof(CameraShotAngle.ClipRate), rate),
            new XAttribute(nameof(CameraShotAngle.CharacterIndices), string.Join(' ', framed)), new XAttribute(nameof(CameraShotAngle.BodyType), part),
            new XAttribute(nameof(CameraShotAngle.IsScaledByCharacter), framed.Length == 1),
            new XElement(nameof(CameraShotAngle.CameraShotCharacterBodyData), new XElement(nameof(CameraShotCharacterBodyData.serializedData),
                Enumerable.Range(0, people).Select(i => new XElement(nameof(CameraShotCharacterBodyData.CharacterData),
                    new XAttribute(nameof(CameraShotCharacterBodyData.CharacterData.CharacterIndex), i),
                    new XElement(nameof(CameraShotCharacterBodyData.CharacterData.BodyTypeDatas), Noted.Select(noted => Body(i, time, noted))))))));
    }

    XElement Body(int who, double time, CharacterBodyType part)
    {
        var place = bodyOf(who, time, part);
        return new(nameof(CameraShotCharacterBodyData.BodyTypeData), new XAttribute(nameof(CameraShotCharacterBodyData.BodyTypeData.BodyType), part),
            new XAttribute(nameof(CameraShotCharacterBodyData.BodyTypeData.Position), Invariant($"{place.X:0.###},{place.Y:0.###},{place.Z:0.###}")));
    }

    public XElement ToMarkup(double end, string shown) => new(nameof(TimelineAsset), new XElement("tracks",
        // Everybody stands where his dance wants him.
        new XElement(nameof(CharacterPositionTimelineTrack), new XAttribute("name", "Places"),
            new XElement("clips", ShowTrack.Clip(0, end, new(nameof(CharacterPositionTimelineClip))))),
        new XElement(nameof(AnimationTrack), new XAttribute("name", "Camera"), way),
        new XElement(nameof(CameraShotTimelineTrack), new XAttribute("name", "Shots"), new XAttribute(nameof(CameraShotTimelineTrack.TimelineBranchType), shown), shots)));
}
