using System.Globalization;
using System.Xml.Linq;
using Tavit;

namespace Content.Costumes;

/// <summary>How an instructor's hair swings, as "content/costumes/springs.txt" says, and what it must not pass through.</summary>
sealed class HairSprings
{
    /// <summary>A bone's own name for the node whose axes limit its angles.</summary>
    const string Pivot = "_Pivot";
    /// <summary>The stage lays it where the instructor stands or lies.</summary>
    const string Floor = "HairPanelCollider";
    const float FloorSize = 4;
    /// <summary>What hangs down behind him stays there: a leap backwards must not throw it around his neck.</summary>
    const string Nape = "HairPanel_Nape";

    /// <summary>Between the ears: away from it is outwards.</summary>
    static readonly Vector3 Middle = new(0, 1.63f, -.01f);

    /// <summary>Spheres, and capsules from one place to another, in the figure's space. Where men stand arm in arm they touch others' hair, too.</summary>
    static readonly (string Name, string Bone, Vector3 From, Vector3 To, float Radius, bool TouchesOthers)[] Body =
    [
        ("HairCol_Skull", "Head", new(0, 1.632f, -.012f), new(0, 1.632f, -.012f), .092f, false),
        ("HairCol_Neck", "Neck", new(0, 1.42f, -.03f), new(0, 1.5f, -.025f), .05f, false),
        ("HairCol_Back", "Spine3", new(0, 1.26f, -.015f), new(0, 1.36f, -.02f), .1f, true),
        ("HairCol_LeftShoulder", "LeftShoulder", new(-.04f, 1.395f, -.03f), new(-.145f, 1.37f, -.028f), .055f, true),
        ("HairCol_RightShoulder", "RightShoulder", new(.04f, 1.395f, -.03f), new(.145f, 1.37f, -.028f), .055f, true),
    ];

    readonly Dictionary<string, Dictionary<string, float>> parts = [];
    readonly Dictionary<string, SpringBoneSerializer> tuned = [];

    /// <summary>Bones of the skeleton that hair must not pass through.</summary>
    public static IEnumerable<string> Touched => Body.Select(collider => collider.Bone);

    /// <param name="rig">His own, tuned by eye and saved: its numbers count instead.</param>
    public HairSprings(string text, string haircut, string? rig)
    {
        if (rig != null)
            foreach (var bone in new DynamicsSetup(rig).ReadSpringBones()) tuned[bone.GetBoneName()] = bone;
        foreach (string line in text.Split('\n'))
        {
            string[] words = line.Split('#')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0] != "all" && !words[0].Equals(haircut, StringComparison.OrdinalIgnoreCase)) continue;
            if (!parts.TryGetValue(words[1], out var values)) parts[words[1]] = values = [];
            for (int i = 2; i < words.Length; i += 2) values[words[i]] = float.Parse(words[i + 1], CultureInfo.InvariantCulture);
        }
    }

    /// <summary>Adds his own bones, with their springs, to those of the skeleton.</summary>
    public void AddTo(Bones bones, IReadOnlyList<FigureText.ExtraBone> own)
    {
        foreach (var (name, bone, from, to, radius, touchesOthers) in Body)
        {
            var collider = from == to ? Element("SpringSphereCollider", ("radius", radius))
                : Element("SpringCapsuleCollider", ("radius", radius), ("height", Vector3.Distance(from, to)));
            if (touchesOthers) collider.Add(new XAttribute("collideWithOtherCharacters", true));
            bones.Add(name, bone, from, collider);
            bones.Turn(name, Turn.Between(Vector3.UnitY, to - from));
        }
        bones.Add(Floor, "Reference", default, Element("SpringPanelCollider", ("width", FloorSize), ("height", FloorSize)));
        bones.Turn(Floor, Turn.FromAngles(-90, 0, 0));
        bones.Add(Nape, "Neck", new(0, 1.4f, -.065f), Element("SpringPanelCollider", ("width", 1), ("height", 1)));
        bones.Turn(Nape, Turn.FromAngles(0, 180, 0));
        foreach (var bone in own)
        {
            if (own.FirstOrDefault(other => other.Parent == bone.Name) is not { } end)
            {
                bones.Add(bone.Name, bone.Parent, bone.Position);
                continue;
            }
            Vector3 along = (end.Position - bone.Position).Normal(), outwards = bone.Position - Middle;
            outwards = (outwards - along * Vector3.Dot(outwards, along)).Normal();
            bones.Add(bone.Name, bone.Parent, bone.Position, Spring(bone.Name));
            bones.Add(bone.Name + Pivot, bone.Parent, bone.Position, new XElement("SpringBonePivot"));
            // The pivot's -x lies along the bone and its y points outwards.
            bones.Turn(bone.Name + Pivot, Turn.Look(Vector3.Cross(-along, outwards), outwards));
        }
    }

    public static string PartOf(string bone) => bone.StartsWith("Tail") ? "tail" : bone.EndsWith("_1") ? "root" : "tip";

    XElement Spring(string name)
    {
        var values = parts[PartOf(name)];
        var bone = new SpringBone
        {
            strength = values["strength"], damping = values["damping"], gravity = values["gravity"], bounce = .1f, windInfluence = values["wind"],
            yAngleLimits = new() { active = true, min = -values["out"], max = values["in"] },
            zAngleLimits = new() { active = true, min = -values["side"], max = values["side"] },
        };
        tuned.GetValueOrDefault(name)?.ApplyNumbers(bone);
        var spring = Element("SpringBone", Numbers(bone));
        // The first bone of a tail sits on the head, wherever that turns.
        bool isLoose = name.StartsWith("Tail") && name != "Tail1";
        spring.Add(new XAttribute("panelColliders", isLoose ? $"#{Nape} #{Floor}" : "#" + Floor), new XAttribute("pivotNode", $"#{name}{Pivot}"),
            Limits("yAngleLimits", bone.yAngleLimits), Limits("zAngleLimits", bone.zAngleLimits));
        if (name.StartsWith("Tail"))
            spring.Add(new XAttribute("sphereColliders", "#HairCol_Skull"),
                new XAttribute("capsuleColliders", string.Join(' ', Body.Where(c => c.From != c.To).Select(c => "#" + c.Name))));
        return spring;
    }

    static XElement Limits(string name, AngleLimits limits)
    {
        var element = Element(name, Numbers(limits));
        element.Add(new XAttribute("active", limits.active));
        return element;
    }

    static (string, float)[] Numbers(object owner) =>
        [.. AuthoredMember.Of(owner.GetType()).Where(member => member.Type == typeof(float)).Select(member => (member.Name, (float)member.Get(owner)!))];

    static XElement Element(string name, params (string Name, float Value)[] values) =>
        new(name, values.Select(v => new XAttribute(v.Name, v.Value.ToString("0.####", CultureInfo.InvariantCulture))));
}
