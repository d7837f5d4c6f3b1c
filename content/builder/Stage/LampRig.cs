using System.Globalization;
using System.Xml.Linq;
using DALU2.Live;
using DALU2.Live.ColorV2;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>
/// The stage's moving lamps in four banks: on the arch, along the track, on the stands, in the roof. Timelines reach each bank in two ways:
/// as mirrored pairs from the middle outwards, or as a row from the viewer's right to his left.
/// </summary>
static class LampRig
{
    /// <param name="Width">At the lamp and at the far end, in metres.</param>
    /// <param name="Face">How large the lamp is seen to be, for its flare.</param>
    sealed record Bank(string Name, float Length, (float Start, float End) Width, float Face, bool IsHanging, Func<int, Vector3> Place, int Pairs)
    {
        /// <summary>So many pairs shine without a graphics card; the others are left out there.</summary>
        public int SmallPairs { get; init; } = Pairs;
    }

    /// <summary>Places of the right half, from the middle outwards.</summary>
    static readonly Bank[] Banks =
    [
        new("Arch", 13, (.12f, 1.7f), .13f, IsHanging: false, i => LightArch.LampPlace(1 - new[] { .40f, .28f, .17f, .07f }[i]), 4),
        new("Track", 11, (.10f, 1.1f), .10f, IsHanging: false, i => new(5.15f, .12f, -7.2f - 1.75f * (4 - i)), 5),
        new("Stands", 24, (.24f, 3), .2f, IsHanging: false, i => Grandstand.Seat(.07f + .11f * i, StandRows, .6f), 5) { SmallPairs = 3 },
        new("Roof", 12.2f, (.24f, 1.7f), .14f, IsHanging: true, i => new(2.7f + 1.6f * i, 12, i - 10.5f), 3) { SmallPairs = 0 },
    ];

    public static string Write()
    {
        var rig = new XElement("Object", new XAttribute("name", "Lamps"), new XElement("LightObjectManager",
                new XElement("_lightObjectSettingListAssets", new XElement("LightObjectSettingListAsset", new XAttribute("value", "Live/Lamps/Kinds")))),
            ColorOf("his", StageColorKind.Instructor), ColorOf("shows", StageColorKind.Show), ColorOf("second", StageColorKind.Second));
        foreach (var bank in Banks)
        {
            var (left, right) = (new string[bank.Pairs], new string[bank.Pairs]);
            for (int i = 0; i < bank.Pairs; i++)
            {
                rig.Add(Lamp(bank, i, -1, left[i] = $"{bank.Name}Left{i + 1}"));
                rig.Add(Lamp(bank, i, 1, right[i] = $"{bank.Name}Right{i + 1}"));
            }
            rig.Add(Group($"{bank.Name}Pairs", left.Zip(right).SelectMany(pair => (string[])[pair.First, pair.Second]), isSymmetric: true));
            rig.Add(Group($"{bank.Name}Row", right.Reverse().Concat(left), isSymmetric: false));
        }
        return rig.ToString();
    }

    static XElement ColorOf(string id, StageColorKind kind) =>
        new("Object", new XAttribute("id", id), new XElement(nameof(StageColor), new XAttribute("_kind", kind)));

    static XElement Group(string name, IEnumerable<string> lamps, bool isSymmetric) => new("Object", new XAttribute("name", name),
        new XElement(
            "LightObjectGroup", new XAttribute("_symmetric", isSymmetric),
            new XAttribute("_lightObjectViews", string.Join(' ', lamps.Select(l => $"#{l}")))));

    /// <summary>Upright ones lean a little outwards until a show moves them.</summary>
    static XElement Lamp(Bank bank, int number, int side, string id)
    {
        var place = bank.Place(number);
        float lean = (4 + 7 * number) * (bank.IsHanging ? .45f : 1) * -side;
        return new("Object", new XAttribute("id", id), new XAttribute("LocalPosition", Text(-side * place.X, place.Y, place.Z)),
            new XAttribute("LocalRotation", bank.IsHanging ? "90, 0, 0" : "-90, 0, 0"),
            new XElement(
                "LightObjectView", new XAttribute("_rotationTransform", $"#{id}Head"),
                new XAttribute("BeamView", $"#{id}Head"), new XAttribute("LensFlareView", $"#{id}Flare"),
                new XElement("Rotation", new XAttribute("Rotation", Text(0, lean, 0)))),
            new XElement("Object", new XAttribute("id", $"{id}Head"),
                Tinted(),
                new XElement("LightObjectBeamView", new XAttribute("_colorObject", $"#{id}Head"), new XAttribute("SpriteName", "EffectAtlas/Beam"),
                    new XAttribute("Distance", bank.Length), new XAttribute("BottomScale", bank.Width.Start), new XAttribute("TopScale", bank.Width.End),
                    new XAttribute("HiddenAtFrontView", true), new XAttribute("MinWidthInPixels", 2), new XAttribute("SoftBoundary", bank.IsHanging)),
                // With a colour of its own, so that clips can tell it from the beam.
                new XElement("Object", new XAttribute("id", $"{id}Flare"), new XAttribute("LocalScale", Text(bank.Face, bank.Face, bank.Face)),
                    Tinted(),
                    new XElement("LightObjectLensFlareView", new XAttribute("_colorObject", $"#{id}Flare"), new XAttribute("SpriteName", "EffectAtlas/Flare"),
                        new XAttribute("EffectScale", .5f))),
                number < bank.SmallPairs ? null : new XElement(nameof(OnlyOn))));

        XElement Tinted() => new("ColorObject", new XAttribute("_multiplyColor", number % 2 == 0 ? "#shows" : "#second"));
    }

    static string Text(float x, float y, float z) => string.Create(CultureInfo.InvariantCulture, $"{x:0.###}, {y:0.###}, {z:0.###}");
}
