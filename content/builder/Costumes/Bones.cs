using System.Globalization;
using System.Xml.Linq;

namespace Content.Costumes;

/// <summary>Writes skeletons: the common one, or the part of it that a mesh needs, with bones that only one instructor has.</summary>
sealed class Bones
{
    sealed record Node(string Name, string? Parent, Vector3 Position, XElement[] Content)
    {
        public Quaternion Turn = Quaternion.Identity;
    }

    readonly List<Node> nodes = [];

    public static Bones Whole() => new(Skeleton.Bones.Select(bone => bone.Name));

    /// <summary>With all bones between them and the root.</summary>
    public Bones(IEnumerable<string> names)
    {
        var wanted = new HashSet<string>();
        foreach (string name in names)
            for (int i = Skeleton.IndexOf(name); i >= 0; i = Skeleton.Bones[i].Parent) wanted.Add(Skeleton.Bones[i].Name);
        foreach (var bone in Skeleton.Bones)
            if (wanted.Contains(bone.Name)) Add(bone.Name, bone.Parent < 0 ? null : Skeleton.Bones[bone.Parent].Name, bone.Position);
    }

    /// <param name="position">In the figure's space.</param>
    /// <param name="content">Components on it.</param>
    public Bones Add(string name, string? parent, Vector3 position, params XElement[] content)
    {
        nodes.Add(new(name, parent, position, content));
        return this;
    }

    /// <summary>Turns a node that has nothing below it.</summary>
    public void Turn(string name, Quaternion turn) => nodes.Single(node => node.Name == name).Turn = turn;

    public XElement Write() => Write(nodes.Single(node => node.Parent == null), default);

    XElement Write(Node node, Vector3 parent) => new("Object", new XAttribute("id", Id(node.Name)), new XAttribute("name", node.Name),
        new XAttribute("localPosition", Text(node.Position - parent)),
        node.Turn.IsIdentity ? null : new XAttribute("localRotation", Text(Engine.Turn.ToAngles(node.Turn))), node.Content,
        nodes.Where(child => child.Parent == node.Name).Select(child => Write(child, node.Position)));

    public static string Id(string name) => name.Replace(" ", "");

    public static string Text(Vector3 v) => string.Create(CultureInfo.InvariantCulture, $"{v.X:0.#####},{v.Y:0.#####},{v.Z:0.#####}");
}
