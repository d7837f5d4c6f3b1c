/*
 * Shows how children follow their parents: moons ride on planets, and planets on the sun, each
 * turned by a Spin. Travel runs beside this for as long as its moon lives, hanging it under one
 * planet after the other.
 */
namespace Gallery;

public sealed class Transforms : EngineExhibit
{
    public override string About => "What moves takes its children along. The white moon changes its planet now and then, from wherever it is.";

    public override Task Build()
    {
        AddCamera(new(0, 4, -8));
        var sun = AddSolid("Sun", Solids.Ball(.8f), Yellow);
        sun.Object.Add<Spin>().Speed = 25;
        Transform[] planets =
        [
            AddSolid("Blue", Solids.Ball(.45f), Blue, new(-2.6f, 0, 0), sun.Transform).Transform,
            AddSolid("Red", Solids.Ball(.35f), Coral, new(2.2f, 0, 0), sun.Transform).Transform,
        ];
        foreach (var planet in planets)
        {
            planet.Object.Add<Spin>().Speed = 90;
            AddSolid("Moon", Solids.Ball(.12f), Mint, new(0, 0, .8f), planet);
        }
        Travel(AddSolid("Traveller", Solids.Ball(.15f), Color.White, new(0, 0, -.8f), planets[0]).Transform, planets).Forget();
        return Task.CompletedTask;
    }

    static async Task Travel(Transform moon, Transform[] planets)
    {
        // It starts under planets[0], so counting from 1 makes the first move lead to the other
        // one.
        for (int i = 1; moon.IsAlive; i++)
        {
            await Frames.Delay(2);
            if (!moon.IsAlive) return;
            moon.SetParent(planets[i % planets.Length]);
            // Read after the change of parent, because the tween works in the new planet's space.
            var from = moon.LocalPosition;
            await Tween.Run(moon.Object, 1, Ease.InOutSine, share => moon.LocalPosition = Vector3.Lerp(from, new(0, 0, -.8f), share));
        }
    }

    /// <summary>Turns its object about its own height.</summary>
    public sealed class Spin : Component
    {
        /// <summary>Degrees a second.</summary>
        [Authored] public float Speed = 20;

        /// <summary>
        /// The angle comes from the clock and not from a sum, so the frame rate doesn't matter: at
        /// speed 20, second 20 gives 400 % 360 = 40.
        /// </summary>
        protected override void OnUpdate() => Transform.LocalAngles = new(0, (float)(Time.Now * Speed % 360), 0);
    }
}
