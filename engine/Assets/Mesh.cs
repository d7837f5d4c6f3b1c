namespace Engine;

/// <summary>
/// Triangles on the processor's side, ready for the graphics card: left-handed, metres, clockwise front faces.
/// Arrays that a mesh doesn't need stay empty; all others are as long as <see cref="Positions"/>.
/// </summary>
public sealed class Mesh
{
    public string Name = "";
    public Vector3[] Positions = [];
    public Vector3[] Normals = [];
    /// <summary>RGBA, gamma, 8 bits each, red in the lowest byte.</summary>
    public uint[] Colors = [];
    /// <summary>Four sets of up to four texture coordinates. v = 1 is the top of a picture.</summary>
    public Vector4[] Uv0 = [], Uv1 = [], Uv2 = [];
    /// <summary>Four bones of <see cref="Bones"/>, one byte each, lowest byte first.</summary>
    public uint[] BoneIndices = [];
    /// <summary>Their weights, which add up to one.</summary>
    public Vector4[] BoneWeights = [];
    public int[] Indices = [];
    /// <summary>One run of indices for each material slot.</summary>
    public SubMesh[] SubMeshes = [];
    /// <summary>The same with fewer triangles, see <see cref="Renderer.DrawsCoarsely"/>. Meshes may go without.</summary>
    public SubMesh[] CoarseSubMeshes = [];
    public BlendShape[] BlendShapes = [];
    /// <summary>Names of the transforms that move the vertices.</summary>
    public string[] Bones = [];
    /// <summary>For each bone: from mesh space to the bone's own space in the bind pose.</summary>
    public Matrix4x4[] BindPoses = [];

    /// <summary>Its places are those of the world, wherever its object stands. Shaders have to know it, too.</summary>
    public bool IsInWorld { get; init; }

    /// <summary>Grows with every change that the graphics card has to learn of.</summary>
    public int Version { get; private set; }

    public bool IsSkinned => BoneWeights.Length > 0;

    public Bounds Bounds { get; private set; }

    /// <summary>What the graphics card has of it.</summary>
    internal MeshBuffer? Buffer;

    /// <summary>Call after changing arrays: renews the bounds and has the mesh uploaded before it is next drawn.</summary>
    public void Changed()
    {
        Version++;
        Bounds = Bounds.Around(Positions);
    }

    public byte[] ToBytes()
    {
        var writer = new DataWriter();
        writer.Write(Name);
        writer.WriteArray<Vector3>(Positions);
        writer.WriteArray<Vector3>(Normals);
        writer.WriteArray<uint>(Colors);
        writer.WriteArray<Vector4>(Uv0);
        writer.WriteArray<Vector4>(Uv1);
        writer.WriteArray<Vector4>(Uv2);
        writer.WriteArray<uint>(BoneIndices);
        writer.WriteArray<Vector4>(BoneWeights);
        writer.WriteArray<int>(Indices);
        writer.WriteArray<SubMesh>(SubMeshes);
        writer.WriteArray<SubMesh>(CoarseSubMeshes);
        writer.Write(BlendShapes.Length);
        foreach (var shape in BlendShapes)
        {
            writer.Write(shape.Name);
            writer.WriteArray<int>(shape.Vertices);
            writer.WriteArray<Vector3>(shape.Offsets);
        }
        writer.Write(Bones.Length);
        foreach (string bone in Bones) writer.Write(bone);
        writer.WriteArray<Matrix4x4>(BindPoses);
        return writer.ToArray();
    }

    public static Mesh Read(ReadOnlyMemory<byte> data)
    {
        var reader = new DataReader(data);
        var mesh = new Mesh
        {
            Name = reader.String(),
            Positions = reader.Array<Vector3>(),
            Normals = reader.Array<Vector3>(),
            Colors = reader.Array<uint>(),
            Uv0 = reader.Array<Vector4>(),
            Uv1 = reader.Array<Vector4>(),
            Uv2 = reader.Array<Vector4>(),
            BoneIndices = reader.Array<uint>(),
            BoneWeights = reader.Array<Vector4>(),
            Indices = reader.Array<int>(),
            SubMeshes = reader.Array<SubMesh>(),
            CoarseSubMeshes = reader.Array<SubMesh>(),
        };
        mesh.BlendShapes = new BlendShape[reader.Count()];
        for (int i = 0; i < mesh.BlendShapes.Length; i++)
            mesh.BlendShapes[i] = new(reader.String(), reader.Array<int>(), reader.Array<Vector3>());
        mesh.Bones = new string[reader.Count()];
        for (int i = 0; i < mesh.Bones.Length; i++) mesh.Bones[i] = reader.String();
        mesh.BindPoses = reader.Array<Matrix4x4>();
        mesh.Changed();
        return mesh;
    }
}

/// <summary>The indices that one material slot draws.</summary>
public readonly record struct SubMesh(int Start, int Count);

/// <summary>Offsets of the vertices that a shape moves; at weight 1 they are moved all the way.</summary>
public sealed record BlendShape(string Name, int[] Vertices, Vector3[] Offsets);
