using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Everything that one camera sees, in the order in which it is drawn. Used again for each camera, so that it allocates nothing.
/// </summary>
sealed class DrawList
{
    static readonly List<MeshForFrame> ForFrame = [];
    static int forFrameCount;

    readonly List<(DrawPart Part, Material Material)> parts = [];
    readonly List<Item> items = [];
    PictureArea filled;

    /// <summary>One pass of one part.</summary>
    /// <param name="Group">Alike for things that the card draws without changing much in between.</param>
    readonly record struct Item(int Queue, int Order, float Nearness, long Group, int Part, ShaderPass Pass, Shader Shader)
        : IComparable<Item>
    {
        public int CompareTo(Item other)
        {
            int result = Queue.CompareTo(other.Queue);
            if (result == 0) result = Order.CompareTo(other.Order);
            if (result == 0) result = Nearness.CompareTo(other.Nearness);
            if (result == 0) result = Group.CompareTo(other.Group);
            if (result == 0) result = Part.CompareTo(other.Part);
            return result != 0 ? result : Pass.Number.CompareTo(other.Pass.Number);
        }
    }

    /// <summary>A mesh that is drawn in this frame only.</summary>
    sealed class MeshForFrame
    {
        public Mesh? Mesh;
        public Material? Material;
        public Matrix4x4 World;
        public int Layer;
        public readonly PropertyBlock Values = new();
    }

    public static void AddForFrame(Mesh mesh, in Matrix4x4 world, Material material, int layer, PropertyBlock? values)
    {
        if (forFrameCount == ForFrame.Count) ForFrame.Add(new());
        var entry = ForFrame[forFrameCount++];
        (entry.Mesh, entry.World, entry.Material, entry.Layer) = (mesh, world, material, layer);
        if (values != null) entry.Values.CopyFrom(values); else entry.Values.Clear();
    }

    public static void EndFrame()
    {
        for (int i = 0; i < forFrameCount; i++) (ForFrame[i].Mesh, ForFrame[i].Material) = (null, null);
        forFrameCount = 0;
    }

    /// <summary>See <see cref="Camera.Filled"/>.</summary>
    public Rect Filled => filled.Rect;

    public void Collect(Camera camera)
    {
        parts.Clear();
        items.Clear();
        filled = new();
        var toPicture = camera.View * camera.Projection;
        var frustum = camera.Frustum;
        Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward;
        foreach (var renderer in Renderer.Present)
        {
            if ((camera.CullingMask >> renderer.Object.Layer & 1) == 0 || renderer.Mesh == null) continue;
            var bounds = renderer.Bounds;
            if (!frustum.Touches(bounds)) continue;
            filled.Add(bounds, toPicture);
            float distance = Vector3.Dot(bounds.Center - eye, forward);
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
                if (renderer.Materials[slot] is { } material && renderer.TryGetPart(slot, out var part))
                    Add(camera, part, material, renderer.SortingOrder, distance);
        }
        for (int i = 0; i < forFrameCount; i++)
        {
            var entry = ForFrame[i];
            if ((camera.CullingMask >> entry.Layer & 1) == 0) continue;
            var bounds = entry.Mesh!.Bounds.Transform(entry.World);
            if (!frustum.Touches(bounds) || !Renderer.TryGetIndices(entry.Mesh, 0, out var indices)) continue;
            filled.Add(bounds, toPicture);
            var part = new DrawPart(MeshBuffer.Of(entry.Mesh), indices, entry.World, entry.Values, null);
            Add(camera, part, entry.Material!, 0, Vector3.Dot(bounds.Center - eye, forward));
        }
        items.Sort();
    }

    void Add(Camera camera, in DrawPart part, Material material, int order, float distance)
    {
        int number = parts.Count;
        parts.Add((part, material));
        bool isSolid = material.Queue <= Shader.LastOpaqueQueue;
        var shader = camera.ReplacementShader ?? material.Shader;
        string tag = camera.ReplacementShader == null ? "" : camera.ReplacementTag;
        foreach (var pass in shader.Passes)
        {
            if (pass.IsFullScreen || tag != "" && pass.Tag(tag) != material.Shader.Tag(tag)) continue;
            long group = isSolid ? GroupOf(shader, pass, material) : 0;
            items.Add(new(material.Queue, order, isSolid ? 0 : -distance, group, number, pass, shader));
        }
    }

    /// <summary>
    /// First passes come first: outlines and the like lie mostly behind surfaces, and what is hidden already costs little. Then changing the
    /// shader costs more than changing the material.
    /// </summary>
    static long GroupOf(Shader shader, ShaderPass pass, Material material) =>
        (long)pass.Number << 56 | (long)RuntimeHelpers.GetHashCode(shader) << 26 | (long)RuntimeHelpers.GetHashCode(material) & 0x3FFFFFF;

    /// <summary>Draws the solid things or the others.</summary>
    public void Draw(bool solid)
    {
        foreach (var item in items)
        {
            if (item.Queue <= Shader.LastOpaqueQueue != solid) continue;
            var (part, material) = parts[item.Part];
            part.Draw(item.Pass, item.Shader, material);
        }
    }
}
