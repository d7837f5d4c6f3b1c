namespace Tavit;

/// <summary>Blows in gusts that wander through space; strength, angle and the axis of the swing each have their own rhythm.</summary>
[Runs(Late = LateOrder.Wind)]
public sealed class WindVolume : ForceProvider
{
    public enum TimeSource { DeltaTime, Director }

    const float SpeedThreshold = 1e-4f;

    [Authored] public bool updateAutomatically = true;
    [Authored] public TimeSource timeSource;
    [Authored] public Director? director;
    [Authored] public double directorTimeOffset;
    /// <summary>0 is calm.</summary>
    [Authored] public float weight;
    [Authored] public float minStrength, maxStrength = 10;
    /// <summary>Degrees to either side of the forward axis.</summary>
    [Authored] public float maxAngle = 20;
    /// <summary>Gusts, swings and turns of the swing's axis per second.</summary>
    [Authored] public float strengthSpeed = 1, spreadSpeed = 1, spinSpeed = .5f;
    /// <summary>Metres from one gust to the next.</summary>
    [Authored] public float peakDistance = 1;
    [Authored] public bool enableBounds;
    /// <summary>An upright box around the object, without its turn and scale.</summary>
    [Authored] public Vector3 boundSize;

    float strengthTimeComponent, spreadTimeComponent, spinTimeComponent, positionalMultiplier;
    /// <summary>Nothing blows before the first update.</summary>
    Vector3 forwardVector, offsetVector, boundMin, boundMax;

    public override bool IsActiveThisFrame() => IsActive && weight > SpeedThreshold;

    protected override void OnLateUpdate()
    {
        if (updateAutomatically) PerformPerFrameUpdate();
    }

    public void PerformPerFrameUpdate() => PerformPerFrameUpdate(Time.Delta);

    public void PerformPerFrameUpdate(float deltaTime)
    {
        forwardVector = Transform.Forward;
        if (weight <= SpeedThreshold) return;
        if (enableBounds) (boundMin, boundMax) = (Transform.Position - boundSize / 2, Transform.Position + boundSize / 2);
        peakDistance = MathF.Max(peakDistance, SpeedThreshold);
        positionalMultiplier = MathF.Tau / peakDistance;
        Advance(ref strengthTimeComponent, strengthSpeed, deltaTime);
        Advance(ref spreadTimeComponent, spreadSpeed, deltaTime);
        if (MathF.Abs(spinSpeed) > SpeedThreshold) Advance(ref spinTimeComponent, spinSpeed, deltaTime, bothWays: true);
        offsetVector = Transform.Up;
        if (MathF.Abs(spinSpeed) <= SpeedThreshold) return;
        var (sin, cos) = MathF.SinCos(spinTimeComponent);
        offsetVector = Transform.Right * cos + Transform.Up * sin;
    }

    void Advance(ref float phase, float speed, float deltaTime, bool bothWays = false)
    {
        if (speed <= SpeedThreshold && !bothWays) return;
        double turns = timeSource == TimeSource.Director ? ((director.Alive()?.Time ?? 0) + directorTimeOffset) * speed
            : phase / MathF.Tau + deltaTime * speed;
        // Backwards it may run on: only the sine of it counts.
        phase = (float)((turns >= 1 ? turns % 1 : turns) * Math.Tau);
    }

    public override Vector3 GetForceOnBone(SpringBone springBone)
    {
        if (springBone.windInfluence <= SpeedThreshold || weight <= SpeedThreshold) return default;
        var position = springBone.Transform.Position;
        if (enableBounds && Vector3.Clamp(position, boundMin, boundMax) != position) return default;
        return springBone.windInfluence * GetForceAtPosition(position);
    }

    public Vector3 GetForceAtPosition(Vector3 position)
    {
        if (weight <= SpeedThreshold) return default;
        var local = Transform.ToLocalPoint(position) * positionalMultiplier;
        float place = (MathF.Sin(local.X) + MathF.Sin(local.Z)) * MathF.PI / 2;
        var direction = forwardVector;
        if (spreadSpeed > SpeedThreshold)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(maxAngle) * MathF.Sin(place + spreadTimeComponent));
            direction = forwardVector * cos + offsetVector * sin;
        }
        float strength = maxStrength;
        if (strengthSpeed > SpeedThreshold) strength = float.Lerp(minStrength, maxStrength, MathF.Sin(place + strengthTimeComponent) / 2 + .5f);
        return direction * strength * weight;
    }
}
