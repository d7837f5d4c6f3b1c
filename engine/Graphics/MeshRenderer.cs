namespace Engine;

/// <summary>Draws a mesh where its object stands.</summary>
public sealed class MeshRenderer : Renderer
{
    public override Bounds Bounds => Mesh == null ? new(Transform.Position, Transform.Position)
        : Mesh.IsInWorld ? Mesh.Bounds : Mesh.Bounds.Transform(Transform.World);
}
