using DALU2.Live.Character;

namespace DALU2.Live;

public enum BurstDataModifierSource { Random = 0, Speed = 1 }

public enum BurstDataModifierTarget
{
    BurstProbability = 0, BurstCount = 1, BurstCycles = 2, BurstInterval = 3, StartSize = 101, StartColor = 102, StartSpeed = 103,
}

public enum BurstDataModifierMode { Overwrite = 0, Add = 1, Multiply = 2 }

public sealed class BurstDataModifier
{
    [Authored] public BurstDataModifierSource Source;
    [Authored] public BurstDataModifierTarget Target;
    [Authored] public BurstDataModifierMode Mode;
    [Authored] public Curve Curve = Curve.Linear(0, 0, 1, 1);
    /// <summary>For colours.</summary>
    [Authored] public Gradient Gradient = new();

    internal float Change(float value, float input) => Mix(value, Curve.Evaluate(input), static (a, b) => a + b, static (a, b) => a * b);

    internal Color Change(Color value, float input) =>
        Mix(value, Gradient.Evaluate(input), static (a, b) => Color.FromVector(a.Vector + b.Vector), static (a, b) => a.Times(b));

    T Mix<T>(T value, T other, Func<T, T, T> add, Func<T, T, T> multiply) => Mode switch
    {
        BurstDataModifierMode.Add => add(value, other),
        BurstDataModifierMode.Multiply => multiply(value, other),
        _ => other,
    };
}

/// <summary>What flies up, and how fast the foot must be for it.</summary>
public sealed class BurstData
{
    [Authored] public bool IsEnabled;
    [Authored] public float SpeedMin, SpeedMax = 1;
    /// <summary>Seconds before the next one.</summary>
    [Authored] public float ThrottleTime = .1f;
    [Authored] public float BurstDelay, BurstProbability = 1, BurstInterval = .1f;
    [Authored] public int BurstCount = 1, BurstCycles = 1;
    [Authored] public float StartSize = 1, StartSpeed = 1;
    [Authored] public Color StartColor = Color.White;
    [Authored] public List<BurstDataModifier> Modifiers = [];

    /// <returns>None when chance is against it.</returns>
    internal ParticleBurst? Evaluate(float speed, float now, Vector3 place)
    {
        float share = SpeedMax == SpeedMin ? 0 : Math.Clamp((speed - SpeedMin) / (SpeedMax - SpeedMin), 0, 1);
        float probability = BurstProbability, count = BurstCount, cycles = BurstCycles, interval = BurstInterval, size = StartSize, start = StartSpeed;
        var color = StartColor;
        foreach (var modifier in Modifiers)
        {
            float input = modifier.Source == BurstDataModifierSource.Speed ? share : Chance.Between(0f, 1);
            switch (modifier.Target)
            {
                case BurstDataModifierTarget.BurstProbability: probability = modifier.Change(probability, input); break;
                case BurstDataModifierTarget.BurstCount: count = modifier.Change(count, input); break;
                case BurstDataModifierTarget.BurstCycles: cycles = modifier.Change(cycles, input); break;
                case BurstDataModifierTarget.BurstInterval: interval = modifier.Change(interval, input); break;
                case BurstDataModifierTarget.StartSize: size = modifier.Change(size, input); break;
                case BurstDataModifierTarget.StartColor: color = modifier.Change(color, input); break;
                case BurstDataModifierTarget.StartSpeed: start = modifier.Change(start, input); break;
            }
        }
        if (Chance.Between(0f, 1) > probability) return null;
        return new(now, (int)count, Math.Max((int)MathF.Round(cycles), 1), Math.Clamp(interval, .01f, .5f), place, size, color, start, Delay: BurstDelay);
    }
}

public sealed class ParticleSystemPropertySet
{
    [Authored] public bool StartSize, StartColor, StartSpeed;
}

/// <summary>Lets something fly up where a performer's foot comes down, drags along the floor or leaves it.</summary>
public sealed class ParticleSystemBursterTrack : Track<ParticleSystem>
{
    public enum Foot { LeftFoot = 1, RightFoot = 2 }

    [Authored] public int CharacterIndex;
    [Authored] public Foot BodyType = Foot.LeftFoot;
    /// <summary>What the clips decide about each particle; the rest is as the system says.</summary>
    [Authored] public ParticleSystemPropertySet ControlledPropertySet = new();

    protected override MixerBehaviour CreateMixer() => new Mixer(this);

    sealed class Mixer(ParticleSystemBursterTrack track) : MixerBehaviour
    {
        const float ToesHeight = .05f, FootHeight = .1f;

        readonly RecordedPosition foot = new(), toes = new();
        double lastTime = double.MaxValue, lastBurst;
        bool touches;
        /// <summary>Where it touches the floor, or did last.</summary>
        Vector3 contact;

        protected override void OnFrame(in TimelineFrame frame)
        {
            if (frame.Target is not ParticleSystem system) return;
            ParticleSystemBursterClip? clip = null;
            foreach (var input in Inputs)
                if (input.Weight > 0) clip = (ParticleSystemBursterClip)input.Clip.Asset;
            bool goesOn = frame.Time > lastTime, touchedBefore = touches;
            lastTime = frame.Time;
            if (clip == null || !goesOn) Clear();
            if (clip == null || !Watch(clip, frame.Time) || !goesOn) return;

            var lower = toes.Last.Y < foot.Last.Y ? toes : foot;
            if (touches && touchedBefore) Burst(system, clip, clip.BurstOnDrag, (lower.Velocity with { Y = 0 }).Length());
            else if (touches) Burst(system, clip, clip.BurstOnTouchOn, lower.Velocity.Length());
            else if (touchedBefore) Burst(system, clip, clip.BurstOnTouchOff, lower.Velocity.Length());
        }

        void Clear()
        {
            foot.Clear();
            toes.Clear();
            (touches, lastBurst) = (false, double.MinValue);
        }

        /// <returns>False when there is no such foot.</returns>
        bool Watch(ParticleSystemBursterClip clip, double time)
        {
            bool isRight = track.BodyType == Foot.RightFoot;
            var performer = LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(track.CharacterIndex);
            if (performer?.GetBodyTransform(isRight ? CharacterBodyType.RightFoot : CharacterBodyType.LeftFoot) is not { } heel
                || performer.GetBodyTransform(isRight ? CharacterBodyType.RightToes : CharacterBodyType.LeftToes) is not { } tip)
            {
                Clear();
                return false;
            }
            float floor = LiveStageObjectManager.Instance.GetFloorHeight(track.CharacterIndex), limit = floor + clip.ContactPositionOffset;
            Vector3 low = tip.Position - new Vector3(0, ToesHeight, 0), high = heel.Position - new Vector3(0, FootHeight, 0);
            touches = low.Y < limit || high.Y < limit;
            if (touches) contact = (high.Y >= limit ? low : low.Y >= limit ? high : (low + high) / 2) with { Y = floor };
            foot.Add(time, high);
            toes.Add(time, low);
            return true;
        }

        void Burst(ParticleSystem system, ParticleSystemBursterClip clip, BurstData data, float speed)
        {
            if (!data.IsEnabled || speed < data.SpeedMin || lastTime - lastBurst < data.ThrottleTime) return;
            lastBurst = lastTime;
            if (data.Evaluate(speed, system.Time, contact + new Vector3(0, clip.EmissionPositionOffset, 0)) is not { } burst) return;
            var controlled = track.ControlledPropertySet;
            system.Burst(burst with
            {
                Size = controlled.StartSize ? burst.Size : null,
                Color = controlled.StartColor ? burst.Color : null,
                Speed = controlled.StartSpeed ? burst.Speed : null,
            });
        }
    }

    /// <summary>The last few places of something that moves.</summary>
    sealed class RecordedPosition
    {
        const int RecordCount = 4;
        readonly (double Time, Vector3 Place)[] records = new (double, Vector3)[RecordCount];
        int count;

        public Vector3 Last => count == 0 ? default : records[(count - 1) % RecordCount].Place;

        public Vector3 Velocity
        {
            get
            {
                if (count == 0) return default;
                var (oldest, newest) = (records[count < RecordCount ? 0 : count % RecordCount], records[(count - 1) % RecordCount]);
                return newest.Time > oldest.Time ? (newest.Place - oldest.Place) / (float)(newest.Time - oldest.Time) : default;
            }
        }

        public void Clear() => count = 0;

        public void Add(double time, Vector3 place) => records[count++ % RecordCount] = (time, place);
    }
}

public sealed class ParticleSystemBursterClip : ClipAsset
{
    /// <summary>Metres above the floor from which a foot touches it, and at which particles are born.</summary>
    [Authored] public float ContactPositionOffset, EmissionPositionOffset;
    [Authored] public BurstData BurstOnTouchOn = new(), BurstOnTouchOff = new(), BurstOnDrag = new();

    protected override ClipBehaviour? CreateBehaviour() => null;
}
