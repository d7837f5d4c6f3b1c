namespace Tavit;

/// <summary>Turns evenly: about itself, about a point of the scene or about another object.</summary>
public sealed class Rotator : Follower
{
    public enum Space { World, Self }

    [Authored] public bool isRotating;
    [Authored] public Space space;
    /// <summary>In the scene, unless there is a pivot.</summary>
    [Authored] public Vector3 origin;
    [Authored] public Vector3 axis = Vector3.UnitY;
    /// <summary>Degrees per second.</summary>
    [Authored] public float speed = 20;
    [Authored] public Transform? pivot;

    public override void Apply()
    {
        if (!isRotating) return;
        var turn = Turn.About(axis, speed * Time.Delta);
        if (space == Space.Self)
        {
            Transform.LocalRotation *= turn;
            return;
        }
        var middle = pivot.Alive()?.Position ?? origin;
        Transform.SetPlace(middle + Vector3.Transform(Transform.Position - middle, turn), turn * Transform.Rotation);
    }
}
