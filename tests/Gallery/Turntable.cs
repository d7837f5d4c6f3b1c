using DALU2;
using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// Shows an instructor from any side. Dragging sideways turns him with all that he holds, because the stage looks best from the front; dragging up and
/// down and the wheel move the camera.
/// </summary>
[Runs(Late = LateOrder.CameraManager)]
sealed class Turntable : Component
{
    const float Lens = 30, DegreesPerPixel = .4f, ZoomPerNotch = .88f, Quickness = 7;
    const float Nearest = .5f, Farthest = 7, Lowest = .1f, Highest = 2;

    Vector2 last, place;
    bool isHeld;

    /// <summary>Degrees.</summary>
    public float Angle { get; set; }

    /// <summary>Metres; the camera glides there.</summary>
    public float Height { get; set; } = .95f;

    public float Distance { get; set; } = 4.8f;

    static Camera Camera => LiveApplication.Instance.MainCamera;

    static CharacterView? Man => LiveCharacterManager.Instance.GetCharacterView(0);

    protected override void OnUpdate()
    {
        // What lies before the stage has its own use for drag and wheel.
        bool isOnStage = Pointer.Find(Input.Pointer) == null, wasHeld = isHeld;
        isHeld = Input.IsPointerDown && (isHeld || Input.WasPressed && isOnStage);
        if (wasHeld && isHeld) Drag(Input.Pointer - last);
        last = Input.Pointer;
        foreach (var input in Input.Events)
            if (input.Kind == InputKind.Wheel && isOnStage) Distance = Math.Clamp(Distance * MathF.Pow(ZoomPerNotch, input.Position.Y), Nearest, Farthest);
        TurnAll();
    }

    void Drag(Vector2 way)
    {
        if (MathF.Abs(way.X) > MathF.Abs(way.Y)) Angle -= way.X * DegreesPerPixel;
        else Height = Math.Clamp(Height + way.Y / Screen.Area.Height * 2 * Distance * MathF.Tan(Camera.FieldOfView * MathF.PI / 360), Lowest, Highest);
    }

    void TurnAll()
    {
        var turn = Turn.FromAngles(0, Angle, 0);
        if (Man is { } man) man.Transform.LocalRotation = turn;
        if (LiveTimelineManager.Instance.CurrentTimelineBranch?.PropManager is not { } props) return;
        for (int i = 0; i < props.AllPropsCount; i++)
            if (props.GetPropViewFromAll(i) is { } prop) prop.Transform.LocalRotation = turn;
    }

    protected override void OnLateUpdate()
    {
        var wanted = new Vector2(Height, Distance);
        place = place == default ? wanted : Vector2.Lerp(place, wanted, 1 - MathF.Exp(-Quickness * Time.Delta));
        Camera.FocalLength = Lens;
        Camera.Transform.SetPlace(new(0, place.X, place.Y), Turn.FromAngles(0, 180, 0));
    }
}
