using DALU2.Live;
using DALU2.Live.Character;

namespace Vemlo;

/// <summary>
/// The camera through which the pages see the stage. It stands where the scene wants it, goes along with the instructor and leaves its place for a show.
/// </summary>
sealed class StageCamera
{
    /// <summary>How soon it goes after him, as a share of the distance each second.</summary>
    const float Speed = 2.2f;

    /// <summary>The same for sinking, which has to keep up with a dialog.</summary>
    const float SinkingSpeed = 9;

    Vector3 way;
    float sunk;
    /// <summary>As it was placed.</summary>
    Quaternion turn = Quaternion.Identity;
    bool isLed;
    float share;

    public static Transform Transform => LiveApplication.Instance.MainCamera.Transform;

    /// <summary>Where it would stand if it didn't go along with him.</summary>
    public Vector3 Position { get; private set; }

    /// <summary>Metres below its place, to which it sinks gently.</summary>
    public float Depth { get; set; }

    public void Place(Vector3 position, Quaternion rotation)
    {
        (Position, Transform.LocalRotation, turn) = (position, rotation, rotation);
        Move();
    }

    /// <summary>Lets it go along when he walks, so that he stays in a close picture.</summary>
    /// <param name="share">How much of his way; with 0 it stands still.</param>
    public void Follow(float share) => (this.share, way, sunk) = (share, Vector3.Zero, 0);

    public void Update()
    {
        FollowInstructor();
        FollowShow();
    }

    void Move() => Transform.LocalPosition = Position + way - new Vector3(0, sunk, 0);

    void FollowInstructor()
    {
        if (share == 0 || LiveCharacterManager.Instance.GetCharacterView(0) is not { } instructor) return;
        way = Vector3.Lerp(way, instructor.CharacterHead.Position with { Y = 0 } * share, Math.Min(1, Speed * Time.Delta));
        sunk = float.Lerp(sunk, Depth, Math.Min(1, SinkingSpeed * Time.Delta));
        Move();
    }

    /// <summary>It leaves its place for a show, and looks at the same point beside the instructor.</summary>
    void FollowShow()
    {
        var lead = StageShow.HasInstance ? StageShow.Instance.CameraWay : null;
        if (lead == null)
        {
            if (isLed) Place(Position, turn);
            isLed = false;
            return;
        }
        isLed = true;
        var away = Position with { Y = 0 };
        var seen = Position + Vector3.Transform(Vector3.UnitZ, turn) * away.Length();
        var place = Vector3.Transform(Position - away.Normal() * lead.LocalPosition.Z, lead.LocalRotation) + new Vector3(0, lead.LocalPosition.Y, 0);
        Transform.LocalPosition = place;
        Transform.LocalRotation = Turn.Look(Vector3.Transform(seen, lead.LocalRotation) - place);
    }
}
