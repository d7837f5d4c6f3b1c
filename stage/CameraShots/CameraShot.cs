using DALU2.Live.Character;

namespace DALU2.Live.CameraShot;

/// <summary>
/// Cameras move as if all performers had the usual size. A shot leads the camera's way to where the performers really are, and makes it as much
/// longer or shorter as they are taller or smaller.
/// </summary>
public sealed class CameraShot
{
    /// <summary>What has to be noted of every performer at each angle.</summary>
    public static readonly IReadOnlyList<CharacterBodyType> TargetBodyTypes =
        [CharacterBodyType.Head, CharacterBodyType.LeftHand, CharacterBodyType.RightHand, CharacterBodyType.Hip];

    /// <summary>Of the pictures that shots are made for.</summary>
    const float UsualAspect = 16f / 9;

    /// <summary>In the order of their frames.</summary>
    [Authored] public List<CameraShotAngle> CameraShotAngles = [];
    /// <summary>For each performer, over the clip's length.</summary>
    [Authored] public List<Curve> EachCharacterFloorHeight = [];

    /// <summary>For each angle what it frames, for the usual size and for the real ones.</summary>
    readonly List<(Vector3 Normal, Vector3 Actual, float Scale, bool IsGroup)> bases = [];

    /// <summary>To be called when other performers are there.</summary>
    public void UpdateAngleData(TimelineBranch branch)
    {
        bases.Clear();
        for (int i = 0; i < CameraShotAngles.Count; i++)
        {
            var angle = CameraShotAngles[i];
            bases.Add(ComputeAngleData(branch, angle.UsePreviousAngle && i > 0 ? CameraShotAngles[i - 1]
                : angle.UseNextAngle && i < CameraShotAngles.Count - 1 ? CameraShotAngles[i + 1] : angle));
        }
    }

    (Vector3 Normal, Vector3 Actual, float Scale, bool IsGroup) ComputeAngleData(TimelineBranch branch, CameraShotAngle angle)
    {
        if (angle.CharacterIndices.Count == 0) return (default, angle.PositionOffset, 1, false);
        Vector3 normal = ComputeBase(branch, angle, isNormalSize: true), actual = ComputeBase(branch, angle, isNormalSize: false);
        return (normal, angle.PositionOffset + Vector3.Lerp(normal, actual, Math.Clamp(angle.AdjustRate, 0, 1)), ComputeScale(branch, angle),
            angle.CharacterIndices.Count > 1);
    }

    static float ScaleOf(TimelineBranch branch, int performer) => branch.CharacterManager.GetCharacterView(performer)?.CurrentBodyScale ?? 1;

    static float ComputeScale(TimelineBranch branch, CameraShotAngle angle)
    {
        if (angle.ScaleTargetCharacterIndex >= 0) return angle.IsScaledByCharacter ? ScaleOf(branch, angle.ScaleTargetCharacterIndex) : 1;
        float[] scales = [.. angle.CharacterIndices.Select(i => ScaleOf(branch, i))];
        return (angle.IsScaledByCharacter ? scales.Average() : 1) + (angle.IsScaledByScaleDiff ? (scales.Max() - scales.Min()) * angle.ScaleDiffRate : 0);
    }

    /// <summary>The middle of the parts that it frames.</summary>
    Vector3 ComputeBase(TimelineBranch branch, CameraShotAngle angle, bool isNormalSize)
    {
        var body = angle.CameraShotCharacterBodyData;
        var places = new CharacterPositionManager.Place[branch.CharacterManager.CharactersCount];
        for (int i = 0; i < places.Length; i++)
        {
            float floor = i < EachCharacterFloorHeight.Count ? EachCharacterFloorHeight[i].Evaluate(angle.ClipRate) : 0;
            places[i] = new(body.GetCharacterBodyPosition(i, CharacterBodyType.Hip), floor, isNormalSize ? 1 : ScaleOf(branch, i));
        }
        if (!Arrange(branch, angle, places)) return default;

        // Where a place of the dance stays empty, the camera leaves its way for the performers who are there.
        int[] framed = [.. angle.CharacterIndices.Where(i => i >= 0 && (isNormalSize || i < places.Length))];
        if (framed.Length == 0 && places.Length > 0) framed = [Math.Max(angle.CharacterIndices[0], 0) % places.Length];
        float[] weights = angle.ComputeCameraTargetHeightWeights([.. framed.Select(i => branch.CharacterManager.GetCharacterView(i)?.BodyScale ?? 1)]);
        float total = weights.Sum();
        var middle = Vector3.Zero;
        for (int i = 0; i < framed.Length; i++)
        {
            var part = body.GetCharacterBodyPosition(framed[i], angle.BodyType);
            var actual = framed[i] < places.Length ? places[framed[i]].ToActual(part) : part;
            middle += (angle.HeightOnly ? part : actual) with { Y = 0 } / framed.Length;
            middle.Y += total > 0 ? actual.Y * weights[i] / total : part.Y / framed.Length;
        }
        return middle;
    }

    /// <summary>A performer who keeps to the edges of the picture does so as this angle's camera sees it.</summary>
    static bool Arrange(TimelineBranch branch, CameraShotAngle angle, CharacterPositionManager.Place[] places)
    {
        var camera = LiveApplication.Instance.MainCamera;
        var (position, rotation, field) = (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);
        camera.Transform.SetPlace(angle.CameraPosition, angle.CameraRotation);
        camera.FieldOfView = angle.CameraFieldOfView;
        bool isArranged = branch.CharacterPositionManager.Arrange(places, places.Length, angle.Frame - branch.StartFrame);
        camera.Transform.SetPlace(position, rotation);
        camera.FieldOfView = field;
        return isArranged;
    }

    /// <summary>For this frame.</summary>
    /// <param name="clipRate">From 0 at the shot's start to 1 at its end.</param>
    /// <param name="followsWindow">Its picture has the window's shape: in narrow ones the camera steps back until a whole group is inside.</param>
    public void ApplyCameraShotAngle(float clipRate, LiveCameraManager.CameraShotState state, bool followsWindow)
    {
        if (bases.Count == 0) return;
        var (from, to, share) = Find(clipRate);
        float groupScale = followsWindow ? MathF.Max(1, UsualAspect / LiveApplication.Instance.MainCamera.Aspect) : 1;
        state.OverrideCameraPosition = true;
        state.NormalSizeCameraBasePosition = Vector3.Lerp(bases[from].Normal, bases[to].Normal, share);
        state.ActualSizeCameraBasePosition = Vector3.Lerp(bases[from].Actual, bases[to].Actual, share);
        state.CurrentScale = float.Lerp(ScaleAt(from), ScaleAt(to), share);

        float ScaleAt(int angle) => bases[angle].Scale * (bases[angle].IsGroup ? groupScale : 1);
    }

    (int From, int To, float Share) Find(float clipRate)
    {
        int last = bases.Count - 1, from = 0;
        float frame = float.Lerp(CameraShotAngles[0].Frame, CameraShotAngles[last].Frame, Math.Clamp(clipRate, 0, 1));
        while (from < last && CameraShotAngles[from + 1].Frame <= frame) from++;
        if (from == last) return (last, last, 0);
        float start = CameraShotAngles[from].Frame, share = (frame - start) / (CameraShotAngles[from + 1].Frame - start);
        return (from, from + 1, Ease.SmoothStep.At(share));
    }
}
