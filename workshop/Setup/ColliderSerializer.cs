namespace Tavit;

/// <summary>A collider as a row. After its place comes its kind, which decides about the sizes that follow.</summary>
public sealed class ColliderSerializer
{
    static readonly (string Token, Type Type)[] Kinds =
        [("sp", typeof(SpringSphereCollider)), ("cp", typeof(SpringCapsuleCollider)), ("pa", typeof(SpringPanelCollider))];

    readonly bool collideWithOtherCharacters;
    readonly Type type;
    readonly float[] sizes;
    readonly string linkedRenderer;

    public TransformSerializer Transform { get; }

    public ColliderSerializer(Queue<string> row, int version)
    {
        Transform = TransformSerializer.Read(row);
        collideWithOtherCharacters = version >= DynamicsSetup.Version.CollideWithOtherCharacters && row.DequeueBool();
        string token = row.DequeueText();
        type = Array.Find(Kinds, kind => kind.Token == token).Type ?? throw new FormatException($"Invalid collider type: {token}");
        sizes = [.. Sizes(type).Select(_ => row.DequeueFloat())];
        linkedRenderer = row.TryDequeue(out string? name) ? name : "";
    }

    static IEnumerable<AuthoredMember> Sizes(Type type) => AuthoredMember.Of(type).Where(member => member.Type == typeof(float));

    static AuthoredMember LinkedRenderer(Type type) => AuthoredMember.Find(type, nameof(SpringSphereCollider.linkedRenderer))!;

    public static void Write(SceneObject root, CSVBuilder csv)
    {
        var colliders = root.FindAll<SpringCollider>(inactive: true);
        if (colliders.Count == 0) return;
        csv.AppendSection("Colliders").Append((object)(string[])["// ColliderName", "ParentName", "pos x", "y", "z", "rot x", "y", "z", "scale x", "y", "z",
            "CollideWithOthers", "ColliderType", "Parameters"]).AppendLine();
        foreach (var (token, type) in Kinds)
            csv.Append("//").Append((object)Enumerable.Repeat("", 11)).Append($"{char.ToUpperInvariant(token[0])}{token[1]} ({type.Name[6..^8]})")
                .Append((object)Sizes(type).Select(size => size.Name)).Append("linkedRenderer").AppendLine();
        foreach (var (token, type) in Kinds)
            foreach (var collider in colliders.Where(type.IsInstanceOfType))
            {
                csv.Append(collider.Object.Name).Append((object)collider.Transform).Append((object)collider.collideWithOtherCharacters).Append(token);
                foreach (var size in Sizes(type)) csv.Append(size.Get(collider)!);
                csv.Append((LinkedRenderer(type).Get(collider) as Renderer).Alive()?.Object.Name).AppendLine();
            }
    }

    /// <param name="placed">Those that other rows stand for: one object may have several.</param>
    public void Build(SceneObject root, Dictionary<string, Transform> objects, HashSet<SpringCollider> placed, HashSet<Transform?> skinBones)
    {
        var owner = Transform.Place(objects, skinBones);
        var collider = owner.Components.OfType<SpringCollider>().FirstOrDefault(old => old.GetType() == type && !placed.Contains(old))
            ?? (SpringCollider)owner.Add(type);
        placed.Add(collider);
        collider.collideWithOtherCharacters = collideWithOtherCharacters;
        foreach (var (member, size) in Sizes(type).Zip(sizes)) member.Set(collider, size);
        var renderer = linkedRenderer == "" ? null : root.FindChildComponentByName<Renderer>(linkedRenderer);
        if (linkedRenderer != "" && renderer == null) Log.Error($"{Transform.Name} : linkedRendererが見つかりません: {linkedRenderer}");
        LinkedRenderer(type).Set(collider, renderer);
    }
}
