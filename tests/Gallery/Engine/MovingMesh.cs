/*
 * Moves a water surface by rewriting its mesh. Build makes a grid whose triangles are final but
 * whose points are still all zero; Waves computes places and normals from the clock in every frame
 * and then reports the change to the mesh.
 */
namespace Gallery;

public sealed class MovingMesh : EngineExhibit
{
    const int Side = 64;

    public override string About => "Code writes all points of this water in every frame.";

    public override Task Build()
    {
        AddCamera(new(0, 3.2f, -6));
        // Two triangles for each square. The last row and the last column start none, as they have
        // no neighbour beyond: 63 * 63 squares from 64 * 64 points.
        var water = AddSolid("Water", new Mesh
        {
            Positions = new Vector3[Side * Side],
            Normals = new Vector3[Side * Side],
            Indices = [.. Enumerable.Range(0, Side * (Side - 1)).Where(i => i % Side < Side - 1)
                .SelectMany(i => (int[])[i, i + Side, i + Side + 1, i, i + Side + 1, i + 1])],
        }, Blue);
        water.Object.Add<Waves>();
        return Task.CompletedTask;
    }

    sealed class Waves : Component
    {
        protected override void OnUpdate()
        {
            var mesh = Object.Get<MeshRenderer>()!.Mesh!;
            float now = (float)Time.Now;
            for (int i = 0; i < mesh.Positions.Length; i++)
            {
                // Index to place, from -3 to 3 both ways. The .01 keeps far above zero, since the
                // slope is divided by it.
                float x = (i % Side / (Side - 1f) - .5f) * 6, z = (i / Side / (Side - 1f) - .5f) * 6, far = MathF.Sqrt(x * x + z * z) + .01f;
                // Rings run outwards; their slope gives the light.
                var (sin, cos) = MathF.SinCos(far * 4 - now * 4);
                // The slope of the sine along the radius, leaving out that the height falls too.
                // Dividing by far makes x and z a direction. The normals aren't of length 1; the
                // Clay shader normalizes them.
                float height = .6f / (1 + far), slope = cos * 4 * height / far;
                mesh.Positions[i] = new(x, sin * height, z);
                mesh.Normals[i] = new(-x * slope, 1, -z * slope);
            }
            mesh.Changed();
        }
    }
}
