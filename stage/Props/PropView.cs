using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// A prop on the stage. Its motion is made for a performer of the usual size; it grows and moves with him, so that it stays in his hands.
/// </summary>
public sealed class PropView : Component
{
    /// <summary>Clips move this node, or the one below it, which is where the prop is.</summary>
    public const string MovedNode = "GodNull";

    Transform offset = null!, figure = null!, moved = null!;

    public ILiveMotionPropModelData Model { get; private set; } = null!;

    /// <summary>Null for props of the stage.</summary>
    public CharacterView? Owner { get; private set; }

    /// <summary>The owner's bone that carries the prop, if one does.</summary>
    public Transform? Bone { get; private set; }

    /// <summary>Said by a timeline; without, the prop goes with its owner.</summary>
    public PropSetting? Setting { get; set; }

    /// <summary>What moves the prop.</summary>
    public Animator Animator { get; private set; } = null!;

    public IReadOnlyList<Renderer> Renderers { get; private set; } = [];

    public PerformerRig Rig { get; private set; } = null!;

    public PropLighting PropLighting { get; private set; } = null!;

    internal static PropView Create(string name, ILiveMotionPropModelData model, CharacterView? owner, Transform parent)
    {
        var view = new SceneObject(name, parent).Add<PropView>();
        (view.Model, view.Owner) = (model, owner);
        view.Bone = model.ParentBoneName == "" ? null : owner?.GetBodyTransform(model.ParentBoneName);
        view.offset = new SceneObject("PropOffset", view.Transform).Transform;
        view.SetUp(model.PropTemplate!.Instantiate(view.offset));
        return view;
    }

    void SetUp(SceneObject made)
    {
        figure = made.Transform;
        moved = FindBone(figure, MovedNode)?.Children.FirstOrDefault() ?? figure;
        Animator = made.GetOrAdd<Animator>();
        Renderers = made.FindAll<Renderer>(inactive: true);
        foreach (var renderer in Renderers) renderer.Object.Layer = Layers.Character;
        Rig = new(made);
        PropLighting = Object.Add<PropLighting>();
        PropLighting.Initialize(Renderers);
    }

    /// <summary>The node whose place is the prop's.</summary>
    public Transform GetPositionRoot() => Setting is { RootBoneName: not "" and var name } ? FindBone(figure, name) ?? moved : moved;

    /// <summary>Where the prop is in the dance, whatever the performers' sizes.</summary>
    internal Vector3 GetNormalPropPosition()
    {
        var root = GetPositionRoot();
        var pivot = Setting == null ? default : root.ToWorldDirection(Setting.PivotPosition);
        return figure.ToLocalPoint(root.Position) + figure.ToLocalDirection(pivot);
    }

    static Transform? FindBone(Transform place, string name)
    {
        if (place.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) return place;
        foreach (var child in place.Children)
            if (FindBone(child, name) is { } found) return found;
        return null;
    }

    internal void Hide() => offset.LocalPosition = CharacterPositionManager.HiddenPositionOffset;

    internal void Follow(Transform bone, float scale)
    {
        offset.SetPlace(bone.Position, bone.Rotation);
        offset.LocalScale = bone.LocalScale * scale;
    }

    /// <summary>For the rest of this frame: brings its root somewhere, and all of it along.</summary>
    internal void Carry(Vector3 position, Quaternion rotation)
    {
        var root = GetPositionRoot();
        var turn = rotation * Quaternion.Conjugate(root.Rotation);
        offset.SetPlace(position + Vector3.Transform(offset.Position - root.Position, turn), turn * offset.Rotation);
    }

    internal void Place(Vector3 normal, Vector3 actual, float scale)
    {
        offset.LocalPosition = actual - normal * scale;
        offset.LocalRotation = Quaternion.Identity;
        offset.LocalScale = new(scale);
    }
}
