using DALU2.Live.Character;
using Engine;

namespace DALU2.Live;

/// <summary>Keeps a camera before somebody's face, a little below it and aside; every eight measures from his other side.</summary>
[Runs(Late = LateOrder.CameraFollowers)]
public sealed class CloseUpCamera : Component
{
    const float Measures = 8;

    [Authored] int _characterIndex;
    /// <summary>From his head, as he faces the viewer.</summary>
    [Authored] Vector3 _place = new(.75f, -.22f, 1.35f);

    protected override void OnLateUpdate()
    {
        if (!LiveCharacterManager.HasInstance || LiveCharacterManager.Instance.GetCharacterView(_characterIndex)?.CharacterHead.Alive() is not { } head) return;
        float measure = LiveApplication.Instance.RhythmManager?.SceneTimeToMeasure((float)LiveTimelineManager.Instance.SceneTime) ?? 0;
        bool isOtherSide = MathF.Floor(measure / Measures) % 2 != 0;
        var way = isOtherSide ? _place with { X = -_place.X } : _place;
        Transform.SetPlace(head.Position + way, Turn.Look(-way));
    }
}
