/*
 * Lets the pointer meet solid shapes in the scene. The camera carries the raycaster, and Add gives
 * each solid a collider to be hit and a Jumper to answer. Jumper changes the colour of the
 * renderer on its own object and counts and plays the jumps.
 */
namespace Gallery;

public sealed class PointerRays : EngineExhibit
{
    public override string About => "The pointer's ray meets a ball, a pillar and a box. They light up below it and jump when they are pressed.";

    public override Task Build()
    {
        AddCamera(new(0, 1.5f, -8)).Object.Add<PointerRaycaster>();
        Add("Ball", Solids.Ball(), new SphereCollider(), -2.2f);
        Add("Pillar", Solids.Ball(height: 2), new CapsuleCollider { Height = 2 }, 0);
        // Mesh and collider are given the same size and must be changed together, or the ray would
        // meet something other than what is seen.
        Add("Box", Solids.Box(new(1, 2, 1)), new BoxCollider { Size = new(1, 2, 1) }, 2.2f);
        return Task.CompletedTask;
    }

    static void Add(string name, Mesh mesh, Collider shape, float x)
    {
        var solid = AddSolid(name, mesh, Blue, new(x, 0, 0));
        solid.Transform.LocalAngles = new(0, 30, 0);
        solid.Object.Add(shape);
        solid.Object.Add<Jumper>();
    }

    public sealed class Jumper : Component, IPointerEnter, IPointerExit, IPointerClick
    {
        public int Jumps { get; private set; }

        public void OnPointerEnter(PointerEvent e) => Object.Get<MeshRenderer>()!.Values.Set("_Color", Yellow);

        public void OnPointerExit(PointerEvent e) => Object.Get<MeshRenderer>()!.Values.Set("_Color", Blue);

        public void OnPointerClick(PointerEvent e)
        {
            Jumps++;
            // Starts from height 0 and not from the present one, so a click in mid-air doesn't
            // lift the solid for good.
            var ground = Transform.Position with { Y = 0 };
            // A parabola: 0 at the start, .75 after a quarter, 1 at half time and 0 again at the
            // end.
            Tween.Run(Object, .6f, Ease.Linear, share => Transform.Position = ground + new Vector3(0, 4 * share * (1 - share), 0));
        }
    }
}
