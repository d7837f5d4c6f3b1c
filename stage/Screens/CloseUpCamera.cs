using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>Keeps a camera before a part of a performer, and comes a little nearer from cut to cut.</summary>
[Runs(Late = LateOrder.CameraFollowers)]
public sealed class CloseUpCamera : Component
{
    const float MeasuresOfShot = 4, Nearer = .12f, SecondsOfTurn = .6f;

    [Authored] int _characterIndex;
    [Authored] CharacterBodyType _part = CharacterBodyType.Head;
    /// <summary>From that part; ahead is where the performer looks.</summary>
    [Authored] Vector3 _place = new(.75f, -.22f, 1.35f);
    /// <summary>Otherwise ahead is where the stage's own camera stands.</summary>
    [Authored] bool _followsLook = true;

    Vector3 ahead = Vector3.UnitZ;

    protected override void OnLateUpdate()
    {
        if (!LiveCharacterManager.HasInstance
            || LiveCharacterManager.Instance.GetCharacterView(_characterIndex)?.GetBodyTransform(_part).Alive() is not { } part) return;
        float measure = LiveApplication.Instance.RhythmManager?.SceneTimeToMeasure((float)LiveTimelineManager.Instance.SceneTime) ?? 0;
        float shots = measure / MeasuresOfShot;
        var look = Vector3.Transform(Vector3.UnitZ, part.Rotation) with { Y = 0 };
        // A performer on his back looks nowhere in particular.
        if (_followsLook && look.Length() > .4f) ahead = Vector3.Lerp(ahead, Vector3.Normalize(look), MathF.Min(1, Time.Delta / SecondsOfTurn));
        var way = Vector3.Transform(_place * (1 - Nearer * (shots - MathF.Floor(shots))), Turn.Look(ahead));
        Transform.SetPlace(part.Position + way, Turn.Look(-way));
    }
}
