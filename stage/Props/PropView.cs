using DALU2.Live.Character;
using Engine;
using Tavit;

namespace DALU2.Live;

/// <summary>
/// A prop on the stage. Its motion is made for a performer of the usual size; it grows and moves with him, so that it stays in his hands.
/// </summary>
public sealed class PropView : Component
{
    CharacterView? owner;
    Transform? bone;
    Transform offset = null!;

    public ILiveMotionPropModelData Model { get; private set; } = null!;

    /// <summary>What moves the prop.</summary>
    public Animator Animator { get; private set; } = null!;

    public IReadOnlyList<Renderer> Renderers { get; private set; } = [];

    public PerformerRig Rig { get; private set; } = null!;

    public PropLighting PropLighting { get; private set; } = null!;

    internal static PropView Create(ILiveMotionPropModelData model, CharacterView? owner, Transform parent)
    {
        var template = model.PropTemplate!;
        var view = new SceneObject($"Prop ({template.File})", parent).Add<PropView>();
        (view.Model, view.owner) = (model, owner);
        view.bone = model.ParentBoneName == "" ? null : owner?.GetBodyTransform(model.ParentBoneName);
        view.offset = new SceneObject("PropOffset", view.Transform).Transform;
        var figure = template.Instantiate(view.offset);
        view.Animator = figure.GetOrAdd<Animator>();
        view.Renderers = figure.FindAll<Renderer>(inactive: true);
        foreach (var part in view.Object.FindAll<Renderer>(inactive: true)) part.Object.Layer = Layers.Character;
        view.Rig = new(figure);
        view.PropLighting = view.Object.Add<PropLighting>();
        view.PropLighting.Initialize(view.Renderers);
        return view;
    }

    internal void Place()
    {
        if (owner.Alive() == null) return;
        if (bone.Alive() != null)
        {
            offset.SetPlace(bone!.Position, bone.Rotation);
            offset.LocalScale = bone.LocalScale * owner!.BodyScale;
            return;
        }
        // The same change of size and place as the owner's own.
        Transform.LocalPosition = owner!.Transform.LocalPosition;
        Transform.LocalRotation = owner.Transform.LocalRotation;
        offset.LocalPosition = owner.CharacterOffset.LocalPosition;
        offset.LocalScale = owner.CharacterOffset.LocalScale;
    }
}
