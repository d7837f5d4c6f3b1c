namespace DALU2.Live.Drone;

/// <summary>A swarm of lights in the sky. It stays in its last shape until a track says another.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class DroneMeshView : TimelineTarget
{
    static readonly PropertyId ColorId = "_Color", Size = "_Size";

    [Authored] Material _material = null!;
    [Authored] LiveColorView _colorView = null!;
    /// <summary>Metres in a swarm that isn't scaled.</summary>
    [Authored] float _droneSize = .35f;

    readonly QuadMesh quads = new("Drones");
    MeshRenderer renderer = null!;

    public List<DroneFormationMember> Drones { get; } = [];

    protected override void OnCreated()
    {
        renderer = Object.GetOrAdd<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (quads.Mesh, [_material]);
    }

    public override void Rest()
    {
        base.Rest();
        Drones.Clear();
    }

    protected override void OnLateUpdate()
    {
        quads.Begin();
        foreach (var (place, data) in Drones) quads.Add(place, place, place, place, new(0, 0, 1, 1), data);
        renderer.Enabled = quads.End();
        renderer.Values.Set(ColorId, _colorView.ShownColor);
        renderer.Values.Set(Size, _droneSize * Transform.LocalScale.X);
    }
}

/// <summary>Lets a <see cref="DroneMeshView"/> fly from one shape to the next.</summary>
public sealed class DroneFormationTimelineTrack() : Track<DroneMeshView>("DroneFormation");

public sealed class DroneFormationTimelineClip : AnimatedClip<DroneMeshView>
{
    [Authored] public DroneFormation[] Formations = [];

    protected override int DataCount => Formations.Length;

    protected override void Animate(DroneMeshView view)
    {
        var place = At(1, 1);
        view.Drones.Clear();
        Formations.ElementAtOrDefault(place.DataIndex)?.Evaluate(view.Drones, 1 - place.DataRate);
        Formations[(place.DataIndex + 1) % Formations.Length].Evaluate(view.Drones, place.DataRate);
    }
}
