/*
 * Draws glowing dots and the lines between them as quads that are built anew in each late update.
 * LiveParticleSystem owns the mesh and its renderer and leaves the content to a behaviour: SetTime
 * places the particles, and UpdateMesh turns their current places into quads facing the camera.
 * Places and intensities follow from the time alone, so a clip can jump to any moment without
 * playing what comes before. Lines read the state of their two dots, so the dots have to be moved
 * first.
 */
namespace DALU2.Live;

/// <summary>Draws what its behaviour makes of the time that it is given.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveParticleSystem : TimelineTarget
{
    [Authored] LiveParticleSystemBehaviour? _behaviour;

    readonly QuadMesh quads = new("Particles", isInWorld: true);
    MeshRenderer renderer = null!;

    protected override void OnCreated()
    {
        renderer = Object.GetOrAdd<MeshRenderer>();
        renderer.Mesh = quads.Mesh;
    }

    /// <summary>
    /// Late updates stop with this component, so nothing else would take the last mesh off the
    /// screen.
    /// </summary>
    protected override void OnDisabled() => renderer.Enabled = false;

    public void SetTime(double time) => _behaviour?.SetTime(time);

    public override void Rest()
    {
        base.Rest();
        // This puts the dots back at their start; it doesn't hide them.
        SetTime(0);
    }

    protected override void OnLateUpdate()
    {
        quads.Begin();
        // Without a material or a viewer no quads are added, but Begin and End still run, and
        // End's result decides whether the renderer is on.
        if (_behaviour is { Material: { } material } && LiveSceneViewManager.Viewer is { } camera)
        {
            renderer.ShowMaterial(material);
            _behaviour.UpdateMesh(quads, camera);
        }
        renderer.Enabled = quads.End();
    }
}

public abstract class LiveParticleSystemBehaviour : Component
{
    /// <summary>
    /// A behaviour that leaves this null is not drawn, and its UpdateMesh isn't called.
    /// </summary>
    public virtual Material? Material => null;

    public virtual void UpdateMesh(QuadMesh quads, Camera camera) { }

    public virtual void SetTime(double time) { }
}

/// <summary>Dots that travel along their ways again and again, and lines between them.</summary>
public sealed class LiveParticleSystemBehaviourParticleNetwork : LiveParticleSystemBehaviour
{
    public sealed class Particle
    {
        /// <summary>From the last point it jumps back to the first; otherwise it travels there.</summary>
        [Authored] public bool ResetLoopEnd = true;
        /// <summary>A share of the cycle.</summary>
        [Authored] public float TimeOffset;
        [Authored] public float Scale = 1;
        [Authored] public Color Color = Color.White;
        [Authored] public Curve IntensityCurve = Curve.Constant(0, 1, 1);
        [Authored] public Vector3[] Positions = [];

        /// <summary>
        /// In the space of the behaviour's Transform; UpdateMesh takes it to the world.
        /// </summary>
        public Vector3 CurrentPosition { get; private set; }
        public float CurrentIntensity { get; private set; } = 1;

        internal void Move(float phase)
        {
            float time = phase + TimeOffset;
            // Wraps what the offset pushes past the cycle: .8 + .5 becomes .3. Offsets below 0
            // work too.
            time -= MathF.Floor(time);
            // The factor keeps the index below the last step's end. With 4 points and a reset, at
            // stays under 3, so the last way is from point 2 to 3. Without a reset it stays under
            // 4, and from point 3 the remainder leads back to 0. At least one point is needed; a
            // single one stands still.
            float at = time * (ResetLoopEnd ? Positions.Length - 1 : Positions.Length) * .999f;
            int from = (int)at;
            CurrentPosition = Vector3.Lerp(Positions[from], Positions[(from + 1) % Positions.Length], at - from);
            CurrentIntensity = IntensityCurve.Evaluate(time);
        }
    }

    public sealed class Edge
    {
        /// <summary>Their places in the list.</summary>
        [Authored] public int ParticleIndex1, ParticleIndex2;
        /// <summary>Its width at an end is this share of the dot there.</summary>
        [Authored] public float Scale = 1;
        [Authored] public float Intensity = 1;
        [Authored] public Color Color = Color.White;
    }

    static readonly PropertyId MainTex = "_MainTex";

    [Authored] Shader? _shader;
    [Authored, SpriteName] string _particleSprite = "FlareAtlas/Glow", _edgeSprite = "FlareAtlas/Streak";
    [Authored, SpriteAtlasName] string _atlasName = "FlareAtlas";
    /// <summary>Seconds.</summary>
    [Authored] float _cycleDuration = 1;
    [Authored] List<Particle> _particles = [];
    [Authored] List<Edge> _edges = [];
    Material? material;

    public IReadOnlyList<Particle> Particles => _particles;

    public override Material? Material => material;

    protected override void OnEnabled()
    {
        // The material is made once and kept when the component is disabled and enabled again.
        // Without a shader there is none, and nothing is drawn.
        if (_shader != null) material ??= new(_shader);
        if (LiveSpriteAtlasManager.HasInstance) material?.Set(MainTex, LiveSpriteAtlasManager.Instance.GetAtlasTexture(_atlasName));
        // Until the first Move the dots have no place on their ways.
        SetTime(0);
    }

    public override void SetTime(double time)
    {
        // The fraction is taken in double, so long times lose no precision before it becomes a
        // float. With a cycle of 2, 7.25 seconds give 3.625 and so .625. The duration must not be
        // 0.
        float phase = (float)(time / _cycleDuration - Math.Floor(time / _cycleDuration));
        foreach (var particle in _particles) particle.Move(phase);
    }

    public override void UpdateMesh(QuadMesh quads, Camera camera)
    {
        var sprites = LiveSpriteAtlasManager.Instance;
        Vector4 dot = sprites.GetSpriteUV(_particleSprite), line = sprites.GetSpriteUV(_edgeSprite);
        // Built from the world's up axis, not the camera's, so the dots stay level when the camera
        // rolls.
        Vector3 forward = camera.Transform.Forward, right = Vector3.Cross(Vector3.UnitY, forward).Normal(), up = Vector3.Cross(forward, right).Normal();
        foreach (var particle in _particles)
        {
            // Scale is the full width, half of it to each side. The Transform moves the dot's
            // centre but doesn't scale its size.
            Vector3 place = Transform.ToWorldPoint(particle.CurrentPosition), x = right * particle.Scale / 2, y = up * particle.Scale / 2;
            quads.Add(place - x + y, place + x + y, place - x - y, place + x - y, dot,
                particle.Color.WithAlpha(particle.Color.A * particle.CurrentIntensity).Vector);
        }
        foreach (var edge in _edges)
        {
            // Both numbers must be valid places in _particles.
            Particle one = _particles[edge.ParticleIndex1], other = _particles[edge.ParticleIndex2];
            Vector3 start = Transform.ToWorldPoint(one.CurrentPosition), end = Transform.ToWorldPoint(other.CurrentPosition);
            // At right angles to both the view and the line, so the strip turns its flat side to
            // the camera. With Scale .2 and dots of 1 and .5, it is .2 wide at one end and .1 at
            // the other.
            var across = Vector3.Cross(forward, (end - start).Normal()).Normal() * edge.Scale / 2;
            Vector3 from = across * one.Scale, to = across * other.Scale;
            // The fainter dot sets the line's strength: intensities of 1 and .25 leave a quarter,
            // and a dark dot hides its lines.
            quads.Add(start + from, end + to, start - from, end - to, line,
                edge.Color.WithAlpha(edge.Color.A * edge.Intensity * MathF.Min(one.CurrentIntensity, other.CurrentIntensity)).Vector);
        }
    }
}

public sealed class LiveParticleSystemTimelineTrack : Track<LiveParticleSystem>;

/// <summary>Lets the clip's own time be that of the system.</summary>
public sealed class LiveParticleSystemTimelineClip : TellingClip<LiveParticleSystem>
{
    /// <summary>
    /// A clip may outlast the cycle, as the network wraps the time: with a cycle of 1, 2.5 seconds
    /// stand at its half.
    /// </summary>
    protected override void Tell(LiveParticleSystem target, in TimelineFrame frame) => target.SetTime(frame.Time);
}
