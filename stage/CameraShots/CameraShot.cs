using Engine;

namespace DALU2.Live.CameraShot;

/// <summary>A view of performers of the usual size. The camera steps back from tall ones and comes nearer to small ones.</summary>
public sealed class CameraShotAngle
{
    /// <summary>A shot goes from its first angle's frame to its last one's, however long its clip is.</summary>
    [Authored] public int Frame;
    /// <summary>Whom it shows, by their places in the branch.</summary>
    [Authored] public List<int> CharacterIndices = [];
    [Authored] public bool IsScaledByCharacter;
    /// <summary>Added for whatever size.</summary>
    [Authored] public Vector3 PositionOffset;
    [Authored] public Vector3 CameraPosition;
    /// <summary>Degrees.</summary>
    [Authored] public Vector3 CameraRotation;
    [Authored] public float CameraFieldOfView = 30;
}

/// <summary>The way of a camera from angle to angle.</summary>
public sealed class CameraShot
{
    [Authored] public List<CameraShotAngle> CameraShotAngles = [];

    readonly List<Vector3> positions = [];

    /// <summary>To be called when other performers are there.</summary>
    public void UpdateAngleData(TimelineBranch branch)
    {
        positions.Clear();
        foreach (var angle in CameraShotAngles)
            positions.Add(angle.CameraPosition * GetScale(branch, angle) + angle.PositionOffset);
    }

    static float GetScale(TimelineBranch branch, CameraShotAngle angle)
    {
        if (!angle.IsScaledByCharacter || angle.CharacterIndices.Count == 0) return 1;
        return angle.CharacterIndices.Average(index => branch.CharacterManager.GetCharacterView(index)?.CurrentBodyScale ?? 1);
    }

    /// <param name="clipRate">From 0 at the shot's start to 1 at its end.</param>
    public void ApplyCameraShotAngle(float clipRate, Camera camera)
    {
        if (positions.Count == 0) return;
        var (from, to, share) = Find(clipRate);
        CameraShotAngle a = CameraShotAngles[from], b = CameraShotAngles[to];
        camera.Transform.LocalPosition = Vector3.Lerp(positions[from], positions[to], share);
        camera.Transform.LocalRotation = Quaternion.Slerp(Turn.FromAngles(a.CameraRotation), Turn.FromAngles(b.CameraRotation), share);
        camera.FieldOfView = float.Lerp(a.CameraFieldOfView, b.CameraFieldOfView, share);
    }

    (int From, int To, float Share) Find(float clipRate)
    {
        int last = positions.Count - 1, from = 0;
        float frame = float.Lerp(CameraShotAngles[0].Frame, CameraShotAngles[last].Frame, Math.Clamp(clipRate, 0, 1));
        while (from < last && CameraShotAngles[from + 1].Frame <= frame) from++;
        if (from == last) return (last, last, 0);
        float start = CameraShotAngles[from].Frame, share = (frame - start) / (CameraShotAngles[from + 1].Frame - start);
        return (from, from + 1, share * share * (3 - 2 * share));
    }
}
