namespace Content;

/// <summary>
/// The one skeleton of all instructors, 1.72 m tall, in its bind pose: feet on the floor, looking towards +z, arms 46° away from the
/// body, every bone without a turn of its own. Left is -x. Meshes, clips and expressions are made for it.
/// </summary>
public static class Skeleton
{
    public static readonly string[] Fingers = ["Index", "Middle", "Ring", "Pinky", "Thumb"];

    /// <summary>In this order everywhere; parents stand before their children.</summary>
    public static readonly IReadOnlyList<Bone> Bones = Build();

    static readonly Dictionary<string, int> Indices = Bones.Select((bone, i) => (bone.Name, i)).ToDictionary();

    /// <summary>Helpers, each with the bone of whose turn it makes half. No clip moves them: whatever turns the joint takes them along.</summary>
    public static readonly IReadOnlyList<(int Helper, int Joint)> Halves =
        [.. Bones.Select((bone, i) => (bone.Name, i)).Where(b => b.Name.EndsWith("Half")).Select(b => (b.i, Indices[b.Name[..^4]]))];

    /// <summary>They swell when a joint bends, as "content/costumes/muscles.xml" says. No clip moves them either.</summary>
    public static readonly IReadOnlyList<int> Muscles = [Indices["LeftBiceps"], Indices["RightBiceps"], Indices["LeftCalf"], Indices["RightCalf"]];

    /// <param name="Parent">Index of the parent, -1 for the root.</param>
    /// <param name="Position">In the figure's space, metres.</param>
    /// <param name="Path">Names from the root "Reference" to this bone, joined by "/", as clips name it.</param>
    public sealed record Bone(string Name, int Parent, Vector3 Position, string Path);

    public static int IndexOf(string name) => Indices[name];

    public static Bone Get(string name) => Bones[Indices[name]];

    /// <summary>The text "SkeletonDefinition": what each bone is in every human body, and what it's called here.</summary>
    public static string Define()
    {
        List<(string Part, string Name)> parts =
        [
            ("Hips", "Hips"), ("Spine", "Spine"), ("Chest", "Spine1"), ("UpperChest", "Spine2"), ("Neck", "Neck"), ("Head", "Head"),
        ];
        foreach (string side in (string[])["Left", "Right"])
        {
            foreach (var (part, name) in ((string, string)[])[("UpperLeg", "UpLeg"), ("LowerLeg", "Leg"), ("Foot", "Foot"), ("Toes", "ToeBase"),
                ("Shoulder", "Shoulder"), ("UpperArm", "Arm"), ("LowerArm", "ForeArm"), ("Hand", "Hand")]) parts.Add((side + part, side + name));
            foreach (string finger in Fingers)
                foreach (var (joint, part) in ((string[])["Proximal", "Intermediate", "Distal"]).Index())
                    parts.Add(($"{side}{(finger == "Pinky" ? "Little" : finger)}{part}", $"{side}Hand{finger}{joint + 1}"));
        }
        return string.Join('\n', parts.Select(bone => $"{bone.Part}\t{Get(bone.Name).Name}"));
    }

    static List<Bone> Build()
    {
        var bones = new List<Bone>();
        Add("Reference", null, 0, 0, 0);
        Add("Hips", "Reference", 0, 95, -1);
        Add("Spine", "Hips", 0, 103, -1.5f);
        Add("Spine1", "Spine", 0, 112, -2);
        Add("Spine2", "Spine1", 0, 121, -2.5f);
        Add("Spine3", "Spine2", 0, 130, -3);
        Add("Neck", "Spine3", 0, 141, -4.2f);
        Add("Head", "Neck", 0, 151.5f, -2.5f);
        AddSide("Left", -1);
        AddSide("Right", 1);
        // Helpers that follow half of a joint's turn keep elbows, knees and hips from collapsing.
        foreach (string side in (string[])["Left", "Right"])
            foreach (string joint in (string[])["ForeArm", "UpLeg", "Leg"])
            {
                var full = bones.First(b => b.Name == side + joint);
                bones.Add(full with { Name = full.Name + "Half", Path = full.Path + "Half" });
            }
        return bones;

        void Add(string name, string? parent, float x, float y, float z)
        {
            int index = bones.FindIndex(b => b.Name == parent);
            bones.Add(new(name, index, new Vector3(x, y, z) / 100, index < 0 ? name : $"{bones[index].Path}/{name}"));
        }

        void AddSide(string side, int sign)
        {
            var shoulder = new Vector3(14.7f, 136.9f, -2.8f);
            var alongArm = Vector3.Normalize(new Vector3(.72f, -.694f, 0));
            var towardsPalm = Vector3.Normalize(new Vector3(-.694f, -.72f, 0));
            Place(side + "Shoulder", "Spine3", new(3, 138.5f, -2.5f));
            Place(side + "Arm", side + "Shoulder", shoulder);
            Place(side + "ForeArm", side + "Arm", shoulder + alongArm * 26.5f);
            Place(side + "Hand", side + "ForeArm", shoulder + alongArm * 51);
            for (int finger = 0; finger < Fingers.Length; finger++)
            {
                string parent = side + "Hand";
                for (int joint = 0; joint < 4; joint++)
                {
                    var (along, thumbwards, palmwards) = FingerJoint(finger, joint);
                    string name = $"{side}Hand{Fingers[finger]}{joint + 1}{(joint == 3 ? "_end" : "")}";
                    Place(name, parent, shoulder + alongArm * (51 + along) + Vector3.UnitZ * thumbwards + towardsPalm * palmwards);
                    parent = name;
                }
            }
            Place(side + "UpLeg", "Hips", new(8.1f, 91, -.8f));
            Place(side + "Leg", side + "UpLeg", new(8.4f, 49.5f, .6f));
            Place(side + "Foot", side + "Leg", new(8.2f, 9, -1.6f));
            Place(side + "ToeBase", side + "Foot", new(9.6f, 2.5f, 10));
            Place(side + "Biceps", side + "Arm", shoulder + alongArm * 15.5f);
            Place(side + "Calf", side + "Leg", new(8.3f, 36, .6f));

            void Place(string name, string parent, Vector3 p) => Add(name, parent, p.X * sign, p.Y, p.Z);
        }
    }

    /// <summary>Centimetres from the wrist: along the hand, towards the thumb and out of the palm. Fingers rest slightly curled.</summary>
    static (float Along, float Thumbwards, float Palmwards) FingerJoint(int finger, int joint)
    {
        if (finger == 4)
            return joint switch { 0 => (2, 1.9f, .7f), 1 => (4.9f, 4, 1.5f), 2 => (7.5f, 5.1f, 2), _ => (9.7f, 5.6f, 2.4f) };
        (float along, float thumbwards, float length, float spread) = finger switch
        {
            0 => (8.6f, 2.75f, 6.9f, .07f),
            1 => (9.0f, .95f, 7.7f, .015f),
            2 => (8.7f, -.85f, 7.1f, -.04f),
            _ => (7.9f, -2.5f, 5.6f, -.10f),
        };
        float palmwards = .1f, bend = .16f + .05f * finger;
        for (int k = 0; k < joint; k++)
        {
            float bone = length * (k == 0 ? .46f : k == 1 ? .30f : .24f);
            along += MathF.Cos(bend) * bone;
            palmwards += MathF.Sin(bend) * bone;
            thumbwards += spread * bone;
            bend += .22f;
        }
        return (along, thumbwards, palmwards);
    }
}
