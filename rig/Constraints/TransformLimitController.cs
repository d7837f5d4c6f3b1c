namespace Tavit;

/// <summary>Holds bones within the angles that their joints allow.</summary>
public sealed class TransformLimitController : Component
{
    [Authored] public TransformLimits[] limits = [];

    public void Apply()
    {
        foreach (var limit in limits) limit.Apply();
    }

    /// <summary>Angles as the modelling tool counts them.</summary>
    public sealed class TransformLimits : ITavitConstraint
    {
        [Authored] public bool isEnabled = true;
        [Authored] public Transform? target;
        [Authored] public bool enableRotXMin, enableRotYMin, enableRotZMin;
        [Authored] public Vector3 rotMin;
        [Authored] public bool enableRotXMax, enableRotYMax, enableRotZMax;
        [Authored] public Vector3 rotMax;

        public bool Enabled { get => isEnabled; set => isEnabled = value; }

        public bool IsValid => target.Alive() != null;

        public IReadOnlyList<Transform> GetTargets() => [];

        public List<Transform> FindDependencies() => [];

        public Transform? GetConstrainedObject() => target;

        public void Initialize() { }

        /// <summary>Where the limits cross, the upper one counts.</summary>
        public void Apply()
        {
            if (!IsValid) return;
            var angles = AuthoringEulerAngles.QuaternionToAuthoringEuler(target!.LocalRotation);
            if (enableRotXMin) angles.X = MathF.Max(angles.X, rotMin.X);
            if (enableRotYMin) angles.Y = MathF.Max(angles.Y, rotMin.Y);
            if (enableRotZMin) angles.Z = MathF.Max(angles.Z, rotMin.Z);
            if (enableRotXMax) angles.X = MathF.Min(angles.X, rotMax.X);
            if (enableRotYMax) angles.Y = MathF.Min(angles.Y, rotMax.Y);
            if (enableRotZMax) angles.Z = MathF.Min(angles.Z, rotMax.Z);
            target.LocalRotation = AuthoringEulerAngles.AuthoringEulerToQuaternion(angles);
        }
    }
}
