namespace Tavit;

/// <summary>Puts a face that was made apart on a head bone as soon as it is created.</summary>
public sealed class CharaCostume : Component
{
    [Authored] Template? faceTemplate;
    [Authored] Transform? headBone;

    protected override void OnCreated()
    {
        if (faceTemplate == null || headBone.Alive() == null) return;
        var face = faceTemplate.Instantiate();
        foreach (var child in face.Transform.Children.ToArray())
        {
            var (turn, place) = (child.LocalRotation, child.LocalPosition);
            child.SetParent(headBone);
            (child.LocalRotation, child.LocalPosition) = (turn, place);
        }
        face.Destroy();
        HeadNormalController.ApplyTo(Object, HeadNormalController.DefaultOffset, HeadNormalController.DefaultSphereCenterProperty,
            HeadNormalController.DefaultHeadBoneName);
    }
}
