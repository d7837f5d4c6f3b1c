/*
 * Turns spring bones into rows of text, and such rows back into bones. One table of fields drives
 * both ways: its order is the order of the cells, and each entry knows which versions have it. The
 * constructor takes a row's cells off the queue and keeps them by field name; Build then finds or
 * adds the bone, and ApplyNumbers converts what old versions measured otherwise. Build looks
 * everything up by name, so the nodes, pivots and colliders that a row refers to must exist before
 * it runs.
 */
namespace Tavit;

/// <summary>A spring bone as a row. Which cells it has depends on the text's version; only the newest is written.</summary>
public sealed class SpringBoneSerializer
{
    /// <param name="First">The first version that has it.</param>
    /// <param name="Title">Stands above its column.</param>
    sealed record Field(string Name, int First, int Last, Func<Queue<string>, object> Read, string Title = "", Func<SpringBone, object?>? Write = null)
    {
        /// <summary>
        /// Both ends count: 12 to 12 is version 12 alone. A text with a version above Newest
        /// matches no field that ends there.
        /// </summary>
        public bool DoesVersionMatch(int version) => version >= First && version <= Last;
    }

    const int Newest = DynamicsSetup.Version.Newest;

    /// <summary>
    /// Cells have no names in a row, so an entry in the wrong place shifts all that follow it.
    /// Cells that nothing uses any more, such as rootBone and lengthLimits, are still read to step
    /// over them. The two gravity entries can share a name because their versions don't overlap. In
    /// lengthLimits, ToArray takes the names off the queue at once; left lazy, they would end up
    /// among the colliders. colliderNames must stay last, since it takes whatever is left.
    /// </summary>
    static readonly Field[] Fields =
    [
        new("boneName", 0, Newest, Text, "// bone", bone => bone.Object.Name),
        new("radius", 0, Newest, Number, "radius", bone => bone.radius),
        new("strength", 0, Newest, Number, "strength", bone => bone.strength),
        new("damping", 0, Newest, Number, "damping", bone => bone.damping),
        new("gravity", 0, 9, row => row.DequeueVector3()),
        new("gravity", 10, Newest, Number, "gravity", bone => bone.gravity),
        new("windInfluence", 0, Newest, Number, "wind influence", bone => bone.windInfluence),
        new("tailMarker", 11, Newest, Text, "tail marker", bone => bone.tailMarker.Alive()?.Name),
        new("bounce", 12, Newest, Number, "bounce", bone => bone.bounce),
        new("rootBone", 12, 12, Text),
        new("rootPositionBoost", 12, Newest, Number, "position boost", bone => bone.rootPositionBoost),
        new("rootRotationBoost", 12, Newest, Number, "rotation boost", bone => bone.rootRotationBoost),
        // Without a pivot of its own a bone swings about its parent.
        new("pivotName", 0, Newest, Text, "pivot node", bone => (bone.pivotNode.Alive() ?? bone.Transform.Parent)?.Name),
        new("yAngleLimits.active", 0, Newest, Flag, "use y angle limit", bone => bone.yAngleLimits.active),
        new("yAngleLimits.min", 0, Newest, Number, "y angle min", bone => bone.yAngleLimits.min),
        new("yAngleLimits.max", 0, Newest, Number, "y angle max", bone => bone.yAngleLimits.max),
        new("zAngleLimits.active", 0, Newest, Flag, "use z angle limit", bone => bone.zAngleLimits.active),
        new("zAngleLimits.min", 0, Newest, Number, "z angle min", bone => bone.zAngleLimits.min),
        new("zAngleLimits.max", 0, Newest, Number, "z angle max", bone => bone.zAngleLimits.max),
        new("angularStiffness", 0, 9, Number),
        new("lengthLimits", 0, 9, row => Enumerable.Range(0, Math.Max(row.DequeueInt(), 0)).Select(_ => row.DequeueText()).ToArray()),
        new("colliderNames", 0, Newest, row => row.Where(name => name != "").ToArray(), "collider x N", ColliderNames),
    ];

    /// <summary>
    /// What these return is boxed, and Get only accepts the exact type: a Number asked for as an
    /// int counts as a cell that couldn't be read.
    /// </summary>
    static object Text(Queue<string> row) => row.DequeueText();
    static object Number(Queue<string> row) => row.DequeueFloat();
    static object Flag(Queue<string> row) => row.DequeueBool();

    /// <summary>
    /// One name is enough for several colliders that share it, since Build takes all colliders of a
    /// name.
    /// </summary>
    static string[] ColliderNames(SpringBone bone) =>
        [.. ((IEnumerable<SpringCollider?>)[.. bone.sphereColliders, .. bone.capsuleColliders, .. bone.panelColliders])
            .Where(collider => collider.Alive() != null).Select(collider => collider!.Object.Name).Distinct()];

    readonly int version;
    /// <summary>
    /// A name is missing here if its cell couldn't be read or the version has no such field. Get
    /// needs the version to tell these apart: bounce from a version 11 text becomes 0, while an
    /// unreadable bounce in version 12 leaves the bone's own.
    /// </summary>
    readonly Dictionary<string, object> values = [];

    /// <summary>A cell that can't be read is reported and has no value; the others count.</summary>
    public SpringBoneSerializer(Queue<string> row, int version)
    {
        this.version = version;
        // Peeked before any field takes it, so that errors in later cells can still say which bone
        // they belong to.
        string name = row.Count > 0 ? row.Peek() : "<No Name>";
        foreach (var field in Fields.Where(field => field.DoesVersionMatch(version)))
        {
            try
            {
                values[field.Name] = field.Read(row);
            }
            catch (FormatException e)
            {
                Log.Error($"ParseFromQueue failed : {name} : {field.Name}\n\n{e.Message}");
            }
        }
    }

    public static void Write(SceneObject root, CSVBuilder csv)
    {
        var bones = root.FindAll<SpringBone>(inactive: true);
        if (bones.Count == 0) return;
        var fields = Fields.Where(field => field.Write != null);
        csv.AppendSection("SpringBones").Append((object)fields.Select(field => field.Title)).AppendLine();
        foreach (var bone in bones)
        {
            // An empty cell stands for null, so that the cells after it stay under their titles.
            foreach (var field in fields) csv.Append(field.Write!(bone) ?? "");
            csv.AppendLine();
        }
        // A pivot that is the bone's own parent needs no row, as it's part of the skeleton. Shared
        // pivots get one row. The test for a parent is what lets the loop below use Parent.
        var pivots = bones.Where(bone => bone.pivotNode.Alive() is { Parent: not null } pivot && pivot != bone.Transform.Parent)
            .Select(bone => bone.pivotNode!).Distinct().ToArray();
        if (pivots.Length == 0) return;
        csv.AppendSection("Pivots").Append((object)(string[])["// PivotName", "ParentName", "local rotation x", "y", "z"]).AppendLine();
        foreach (var pivot in pivots) csv.Append(pivot.Name).Append(pivot.Parent!.Name).Append((object)pivot.LocalAngles).AppendLine();
    }

    public string GetBoneName() => Get("boneName", "");

    public string GetPivotName() => Get("pivotName", "");

    public string[] GetColliderNames() => Get<string[]>("colliderNames", []);

    /// <param name="otherwise">For a cell that couldn't be read. What the version didn't know yet is 0.</param>
    T Get<T>(string name, T otherwise) => values.TryGetValue(name, out object? value) && value is T known ? known
        : otherwise is float && !Fields.Any(field => field.Name == name && field.DoesVersionMatch(version)) ? default! : otherwise;

    /// <summary>Gives the bone its numbers. Old texts have them in other units.</summary>
    public void ApplyNumbers(SpringBone bone)
    {
        float strength = Get("strength", bone.strength), damping = Get("damping", bone.damping);
        // Up to version 9 gravity is a vector, later a number, and each branch must ask for the
        // type that its texts hold. Old gravity counts from 10 downwards: a Y of -5 becomes 15.
        // Old damping is divided by a value that grows with the root of the strength, before
        // angularStiffness is added: strength 100 and damping 0.1 give about 0.5.
        if (version >= DynamicsSetup.Version.SpringBoneNewDamping)
            (bone.strength, bone.damping, bone.gravity) = (strength, damping, Get("gravity", bone.gravity));
        else (bone.strength, bone.damping, bone.gravity) =
            (strength + Get("angularStiffness", 0f), GetDamping(strength, damping), 10 - Get("gravity", Vector3.Zero).Y);
        bone.windInfluence = Get("windInfluence", bone.windInfluence);
        bone.bounce = Get("bounce", bone.bounce);
        bone.rootPositionBoost = Get("rootPositionBoost", bone.rootPositionBoost);
        bone.rootRotationBoost = Get("rootRotationBoost", bone.rootRotationBoost);
        bone.radius = Get("radius", bone.radius);
        bone.yAngleLimits = Limits("yAngleLimits", bone.yAngleLimits);
        bone.zAngleLimits = Limits("zAngleLimits", bone.zAngleLimits);
    }

    /// <summary>
    /// Each part falls back by itself: an unreadable min keeps the old min beside a new max.
    /// </summary>
    AngleLimits Limits(string name, AngleLimits old) =>
        new() { active = Get($"{name}.active", old.active), min = Get($"{name}.min", old.min), max = Get($"{name}.max", old.max) };

    /// <summary>Old texts measure the drag against that with which a spring of this strength just doesn't swing past.</summary>
    static float GetDamping(float stiffnessForce, float dragForce) => dragForce / (MathF.Sqrt(MathF.Max(stiffnessForce, 0)) * .01704188f + .0293538f);

    /// <summary>Makes or changes the bone on the object of its name.</summary>
    public SpringBone Build(Dictionary<string, Transform> objects, IReadOnlyList<SpringCollider> colliders)
    {
        // Throws if no object has the bone's name. A bone that is already there is reused, so its
        // numbers remain where cells couldn't be read.
        var bone = objects[GetBoneName()].Object.GetOrAdd<SpringBone>();
        ApplyNumbers(bone);
        string marker = Get("tailMarker", "");
        bone.tailMarker = objects.GetValueOrDefault(marker);
        if (marker != "" && bone.tailMarker == null) Log.Error($"ノードが見つかりません: {marker}");
        // Another character's bones may swing about other nodes: they go on with those.
        if (objects.TryGetValue(GetPivotName(), out var pivot)) bone.pivotNode = pivot;
        // Rows of pivots hold no position, so it's set here, for marked pivots only. One that
        // several bones share ends up at the last bone built, until
        // SpringBoneSetup.FixAllPivotNodePositions puts it in their middle.
        if (pivot?.Object.Get<SpringBonePivot>() != null) pivot.Position = bone.Transform.Position;
        // A lookup allows several colliders of one name and gives nothing for an unknown one,
        // where a dictionary would throw. Names that weren't found are gathered below for a single
        // warning.
        var byName = colliders.ToLookup(collider => collider.Object.Name, SceneObjectUtil.NameComparer);
        SpringCollider[] named = [.. GetColliderNames().SelectMany(name => byName[name])];
        // A row doesn't say what shape a collider has, so the object found decides which list it
        // joins. The bone's earlier lists are replaced.
        bone.sphereColliders = [.. named.OfType<SpringSphereCollider>()];
        bone.capsuleColliders = [.. named.OfType<SpringCapsuleCollider>()];
        bone.panelColliders = [.. named.OfType<SpringPanelCollider>()];
        string[] missing = [.. GetColliderNames().Where(name => !byName.Contains(name))];
        if (missing.Length > 0) Log.Warning($"{GetBoneName()} : コライダーが見つかりません:\n{string.Join(' ', missing)}");
        return bone;
    }
}
