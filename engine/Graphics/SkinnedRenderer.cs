/*
 * Draws a mesh by blending, for each vertex, the matrices of up to four bones into three rows, and
 * hands these and the shaped positions to a MeshBuffer. Follow comes first wherever bones, weights
 * or reach are used: it calls Learn when the mesh or its version has changed and looks for bones
 * when the tree has. Buffer then refreshes the mesh's data, sends positions if a shape weight has
 * changed, and poses once per picture. Bounds joins boxes that Learn measured in each bone's
 * space, so they move with the bones without visiting the vertices.
 */
namespace Engine;

/// <summary>
/// Draws a mesh that follows bones and changes its shape. Bones are found by the mesh's names for them, unless they are assigned; several
/// renderers can share a skeleton.
/// </summary>
public sealed class SkinnedRenderer : Renderer, IBlendShapes
{
    /// <summary>
    /// Null makes Follow build the array and look for bones again.
    /// </summary>
    Transform?[]? bones;
    /// <summary>
    /// Once true it stays so, and no bones are looked for any more.
    /// </summary>
    bool areAssigned;
    /// <summary>
    /// The root's TreeVersion at the last search, and the picture for which the pose was last
    /// worked out.
    /// </summary>
    int treeVersion, posedPicture = -1;
    Mesh? knownMesh;
    int knownVersion;
    /// <summary>Where around each bone its vertices lie; none where it has no vertices.</summary>
    Bounds?[] reach = [];
    float[] weights = [];
    MeshBuffer? buffer;
    /// <summary>
    /// Three rows for each bone, and three for each vertex.
    /// </summary>
    Vector4[] pose = [], ways = [];
    Vector3[] shapedPositions = [];
    bool hasOldShape;

    /// <summary>Bones are looked for below it. Without it the nearest ones count: several figures may stand in one tree.</summary>
    [Authored] public Transform? Root { get; set; }

    /// <summary>One for each name in the mesh. A missing bone leaves its vertices in the bind pose.</summary>
    public Transform?[] Bones
    {
        get
        {
            Follow();
            return bones!;
        }
        set => (bones, areAssigned) = (value, true);
    }

    public override Bounds Bounds
    {
        get
        {
            Follow();
            if (Mesh is { IsSkinned: false }) return Mesh.Bounds.Transform(Transform.World);
            Bounds? all = null;
            // An assigned array may be shorter or longer than the mesh's list of bones.
            for (int i = 0; i < Math.Min(reach.Length, bones!.Length); i++)
            {
                if (reach[i] is not { } box || bones[i] is not { } bone) continue;
                var placed = box.Transform(bone.World);
                all = all?.Join(placed) ?? placed;
            }
            // Without a mesh, or without any bone that moves vertices, the bounds are a single
            // point.
            return all ?? new(Transform.Position, Transform.Position);
        }
    }

    public int ShapeCount => Mesh?.BlendShapes.Length ?? 0;

    public int IndexOfShape(string name)
    {
        var shapes = Mesh?.BlendShapes ?? [];
        int index = Array.FindIndex(shapes, shape => shape.Name == name);
        // If no full name fits, the part after the last dot decides: "Face.Smile" finds
        // "Body.Smile". The first match counts, and -1 means none.
        return index >= 0 ? index : Array.FindIndex(shapes, shape => Last(shape.Name).SequenceEqual(Last(name)));

        static ReadOnlySpan<char> Last(string name) => name.AsSpan(name.LastIndexOf('.') + 1);
    }

    public float GetShape(int index)
    {
        Follow();
        return weights[index];
    }

    public void SetShape(int index, float weight)
    {
        Follow();
        // Only marks the change; the positions are sent at the next drawing, however many weights
        // were set before it.
        hasOldShape |= weights[index] != weight;
        weights[index] = weight;
    }

    /// <summary>Follows another mesh, and a tree in which bones may have come and gone.</summary>
    void Follow()
    {
        if (Mesh != knownMesh || Mesh != null && Mesh.Version != knownVersion) Learn();
        if (areAssigned) return;
        // Without a usable Root the whole tree is watched, since FindBone may then climb to its
        // top.
        var root = Root.Alive() ?? Top();
        if (bones != null && treeVersion == root.TreeVersion) return;
        treeVersion = root.TreeVersion;
        bones ??= new Transform?[Mesh?.Bones.Length ?? 0];
        // Bones that Alive still returns are kept, and only the others are searched for. Without a
        // mesh the array is empty, so Mesh isn't touched.
        for (int i = 0; i < bones.Length; i++) bones[i] = bones[i].Alive() ?? FindBone(Mesh!.Bones[i]);
    }

    Transform? FindBone(string name)
    {
        if (Root.Alive() is { } root) return Find(root, name);
        // Searches the renderer's own branch, then its parent's, and so on upwards, so the bone in
        // the smallest shared branch wins.
        for (var above = Transform; above != null; above = above.Parent)
            if (Find(above, name) is { } bone) return bone;
        return null;
    }

    Transform Top()
    {
        var top = Transform;
        while (top.Parent != null) top = top.Parent;
        return top;
    }

    /// <summary>
    /// Depth first, with the starting place included; among equal names the first one met is taken.
    /// </summary>
    static Transform? Find(Transform place, string name)
    {
        if (place.Name == name) return place;
        foreach (var child in place.Children)
            if (Find(child, name) is { } found) return found;
        return null;
    }

    void Learn()
    {
        // A new version of the same mesh keeps its buffer, which Refresh then brings up to date.
        if (Mesh != knownMesh) buffer = null;
        (knownMesh, knownVersion) = (Mesh, Mesh?.Version ?? 0);
        if (!areAssigned) bones = null;
        hasOldShape = true;
        // Weights keep their index when the mesh changes; added ones start at 0.
        Array.Resize(ref weights, ShapeCount);
        reach = new Bounds?[Mesh?.Bones.Length ?? 0];
        if (Mesh == null) return;
        for (int i = 0; i < Mesh.BoneWeights.Length; i++)
        {
            for (int k = 0; k < 4; k++)
            {
                // An unused place among the four must not stretch the box of the bone its index
                // happens to name.
                if (Mesh.BoneWeights[i][k] == 0) continue;
                // Four indices of eight bits share one number, the lowest first: 0x0302 gives bone
                // 2 for k = 0 and bone 3 for k = 1.
                int bone = (int)(Mesh.BoneIndices[i] >> k * 8 & 255);
                // The bind pose takes the vertex into the bone's space, so Bounds only has to
                // apply the bone's World.
                var place = Vector3.Transform(Mesh.Positions[i], Mesh.BindPoses[bone]);
                reach[bone] = reach[bone]?.Join(new(place, place)) ?? new(place, place);
            }
        }
    }

    /// <summary>
    /// The rows from Pose already lead into the world; the object's own transform would otherwise
    /// be applied twice.
    /// </summary>
    private protected override Matrix4x4 World(Mesh mesh) => mesh.IsSkinned ? Matrix4x4.Identity : Transform.World;

    private protected override MeshBuffer Buffer(Mesh mesh)
    {
        Follow();
        buffer ??= new();
        bool isNew = buffer.Refresh(mesh);
        // Shape and pose are sent again when Refresh reports new data, even if neither has
        // changed.
        if (isNew || hasOldShape) SendShape(mesh);
        if (mesh.IsSkinned && (isNew || posedPicture != Rendering.Picture)) Pose(mesh, isNew);
        return buffer;
    }

    void SendShape(Mesh mesh)
    {
        hasOldShape = false;
        if (weights.Length == 0) return;
        if (shapedPositions.Length != mesh.Positions.Length) shapedPositions = new Vector3[mesh.Positions.Length];
        // Starts from the mesh's own positions each time, or the offsets would pile up. This also
        // takes back a shape whose weight has returned to 0.
        mesh.Positions.CopyTo(shapedPositions, 0);
        for (int i = 0; i < weights.Length; i++)
        {
            float weight = weights[i];
            if (weight == 0) continue;
            var shape = mesh.BlendShapes[i];
            // A shape lists only the vertices it moves: an offset of 2 with weight 0.5 moves its
            // vertex by 1.
            for (int k = 0; k < shape.Vertices.Length; k++) shapedPositions[shape.Vertices[k]] += shape.Offsets[k] * weight;
        }
        buffer!.SetPositions(shapedPositions);
    }

    /// <summary>Several passes draw the same pose, so the way of each vertex is worked out once, here.</summary>
    void Pose(Mesh mesh, bool isNew)
    {
        posedPicture = Rendering.Picture;
        int count = mesh.Bones.Length * 3;
        if (pose.Length != count) pose = new Vector4[count];
        bool hasMoved = isNew;
        for (int i = 0; i < mesh.Bones.Length; i++)
        {
            var bone = i < bones!.Length ? bones[i] : null;
            // Transposing puts the translation into the fourth component of each row, so three
            // rows hold the whole movement. A missing bone gets the object's World, which leaves
            // its vertices in the bind pose.
            var matrix = Matrix4x4.Transpose(bone == null ? Transform.World : mesh.BindPoses[i] * bone.World);
            Vector4 x = new(matrix.M11, matrix.M12, matrix.M13, matrix.M14), y = new(matrix.M21, matrix.M22, matrix.M23, matrix.M24),
                z = new(matrix.M31, matrix.M32, matrix.M33, matrix.M34);
            // Compared before the old rows are overwritten; one changed bone is enough.
            hasMoved |= pose[i * 3] != x || pose[i * 3 + 1] != y || pose[i * 3 + 2] != z;
            (pose[i * 3], pose[i * 3 + 1], pose[i * 3 + 2]) = (x, y, z);
        }
        // The rows sent earlier still hold, so a resting figure skips the work for its vertices.
        if (!hasMoved) return;
        if (ways.Length != mesh.Positions.Length * 3) ways = new Vector4[mesh.Positions.Length * 3];
        for (int i = 0; i < mesh.BoneWeights.Length; i++)
        {
            uint indices = mesh.BoneIndices[i];
            Vector4 shares = mesh.BoneWeights[i], x = default, y = default, z = default;
            // Each step shifts the next bone's index into the lowest eight bits.
            for (int k = 0; k < 4; k++, indices >>= 8)
            {
                float share = shares[k];
                if (share == 0) continue;
                int row = (int)(indices & 255) * 3;
                // Shares of 0.75 and 0.25 give three quarters of one bone's row plus a quarter of
                // the other's. The shares are used as the mesh gives them, without scaling their
                // sum to 1.
                x += share * pose[row];
                y += share * pose[row + 1];
                z += share * pose[row + 2];
            }
            (ways[i * 3], ways[i * 3 + 1], ways[i * 3 + 2]) = (x, y, z);
        }
        buffer!.SetWays(ways);
    }
}
