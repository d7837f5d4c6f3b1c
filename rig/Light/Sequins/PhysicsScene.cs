/*
 * Runs circles in a flat pocket that follows its object, and hands their places to a material.
 * Simulate turns gravity and the object's movement since the last step into local two-dimensional
 * values, moves the circles in rounds through CircleMover.Move, and then smooths their positions.
 * PhysicsSceneToShader, where there is one, takes over the timing: it calls Simulate itself and
 * afterwards writes the smoothed positions and sizes to one material slot.
 */
namespace Tavit.Physics2D
{
    /// <summary>Sequins in their pocket, which feel how it moves.</summary>
    [Runs(Late = LateOrder.FaceDetails)]
    public sealed class PhysicsScene : Component
    {
        public enum BoundsType { Box = 0, Triangle = 1 }

        [Authored] public bool simulateAutomatically = true;
        [Authored] public float simulationSpeed = .5f;
        [Authored] public int iterationCount = 2;
        [Authored] public float smoothingWeight = .5f;
        /// <summary>How much of the pocket's own movement counts.</summary>
        [Authored] public float velocityRatio = .2f;
        [Authored] public bool enableMoverToMoverCollision = true;
        [Authored] public float gravity = 1;
        [Authored] public Vector3 gravityVector = -Vector3.UnitY;
        [Authored] public BoundsType boundsType;
        [Authored] public BoxBounds bounds = new(default, Vector2.One);
        [Authored] public TriangleBounds triangleBounds;
        [Authored] List<CircleMover> movers = [];

        /// <summary>Metres. A figure that makes more in a frame has been put elsewhere, which throws nothing.</summary>
        const float Leap = .5f;

        /// <summary>
        /// Passed when movers ignore each other. It is shared by all scenes, so it must stay empty.
        /// </summary>
        static readonly List<CircleMover> Nobody = [];
        Vector3 previousPosition;

        public List<CircleMover> Movers => movers;

        protected override void OnStarted() => previousPosition = Transform.Position;

        protected override void OnLateUpdate()
        {
            if (simulateAutomatically) Simulate(Time.Delta);
        }

        public void ResetMoverSmoothedPositions()
        {
            foreach (var mover in movers) mover.ResetSmoothedPosition();
        }

        public void Simulate(float deltaTime)
        {
            float seconds = simulationSpeed * deltaTime;
            // previousPosition isn't updated on this way out, so movement made meanwhile counts in
            // the next step, unless it exceeds Leap.
            if (movers.Count == 0 || seconds <= 0) return;
            Vector3 fall = gravity * Transform.ToLocalVector(gravityVector), moved = Transform.ToLocalVector(Transform.Position - previousPosition);
            // Has to come before previousPosition is overwritten, or the distance would be zero.
            if (Vector3.Distance(previousPosition, Transform.Position) > Leap) moved = default;
            previousPosition = Transform.Position;
            // Keeps the step from being divided by zero, and at least one round running.
            iterationCount = Math.Max(iterationCount, 1);
            ISceneBounds walls = boundsType == BoundsType.Triangle ? triangleBounds : bounds;
            // Turns the pocket's way into a velocity in simulated time: .01 moved in .02 s at half
            // speed gives .2 / .01 * .01 = .2. Move then adds a fifth of that in each round.
            Vector2 pull = new(fall.X, fall.Y), way = velocityRatio / seconds * new Vector2(moved.X, moved.Y);
            var others = enableMoverToMoverCollision ? movers : Nobody;
            for (int i = 0; i < iterationCount; i++)
                foreach (var mover in movers) mover.Move(seconds / iterationCount, pull, walls, way, others);
            // Once after all rounds, so that smoothingWeight counts per step and not per round.
            foreach (var mover in movers) mover.UpdateSmoothedPosition(walls, smoothingWeight);
        }
    }
}

namespace Tavit
{
    /// <summary>Tells a costume's material where up to eight sequins are.</summary>
    [Runs(Late = LateOrder.MaterialLighting)]
    public sealed class PhysicsSceneToShader : Component
    {
        const int ObjectCount = 8;

        static readonly PropertyId[] PositionIds = [.. Enumerable.Range(0, ObjectCount).Select(i => (PropertyId)$"_Spangle{i}_position")],
            SizeIds = [.. Enumerable.Range(0, ObjectCount).Select(i => (PropertyId)$"_Spangle{i}_size")];

        [Authored] Renderer? targetRenderer;
        [Authored] int materialIndex;
        [Authored] Physics2D.PhysicsScene physicsScene = null!;
        [Authored] Vector2 mappingOffset;
        [Authored] float mappingSize = .1f;
        [Authored] public bool isPaused;
        [Authored] TimeStepper timeStepper = new();

        protected override void OnStarted()
        {
            timeStepper.Initialize();
            // Otherwise the scene would also simulate in its own OnLateUpdate, and time would pass
            // twice.
            physicsScene.simulateAutomatically = false;
        }

        protected override void OnLateUpdate()
        {
            if (!isPaused) physicsScene.Simulate(timeStepper.ComputeTimeStep());
            if (targetRenderer.Alive() is not { } renderer) return;
            var values = renderer.SlotValues(materialIndex);
            // Movers after the eighth are simulated but not sent; with fewer than eight, the
            // values of the remaining places aren't touched.
            for (int i = 0; i < Math.Min(physicsScene.Movers.Count, ObjectCount); i++)
            {
                var mover = physicsScene.Movers[i];
                float size = mappingSize * .5f / mover.radius;
                // Turns y over and takes off half the size. With mappingSize and radius both .1
                // and no offset, size is .5: a mover at (0, 0) gets (.25, .25), and one at (.1,
                // .1) gets (.75, -.25).
                var place = (mover.SmoothedPosition + mappingOffset) * new Vector2(.5f, -.5f) / mover.radius + new Vector2(.5f - size / 2);
                values.Set(PositionIds[i], new Vector4(place, 0, 0));
                values.Set(SizeIds[i], size);
            }
        }
    }
}
