using Engine;

namespace Gallery;

/// <summary>Turns whoever stands on it by dragging sideways; the stage behind him has only one side.</summary>
sealed class Turntable : Component
{
    const float DegreesPerPixel = .4f;
    float angle, last;
    bool isHeld;

    public Transform? Man { get; set; }

    protected override void OnUpdate()
    {
        if (isHeld) angle -= (Input.Pointer.X - last) * DegreesPerPixel;
        // What lies before the stage has its own use for a drag.
        isHeld = Input.IsPointerDown && (isHeld || Input.WasPressed && Pointer.Find(Input.Pointer) == null);
        last = Input.Pointer.X;
        if (Man.Alive() != null) Man!.LocalRotation = Turn.FromAngles(0, angle, 0);
    }
}
