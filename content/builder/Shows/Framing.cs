using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>How well a camera's picture shows some performers among others: each should be whole from the chest up, with his hands, or outside.</summary>
/// <param name="shown">Whom the picture is about.</param>
/// <param name="bodyOf">Where a part of a performer's body is at a moment.</param>
sealed class Framing(int people, int[] shown, Func<int, CharacterBodyType, Vector3> bodyOf)
{
    const float Aspect = 16f / 9;
    // Metres.
    const float HalfShoulders = .35f, HalfHand = .12f, Fingers = .2f, Face = .1f, HalfFace = .3f, Hair = .36f;
    /// <summary>Others may be taller than the performer whose size the camera keeps to.</summary>
    const float Taller = .2f;
    // How much each fault counts.
    const float LostHand = .25f, LowFace = .6f, CutHand = .8f, CutBody = 1, Hidden = 2, Lopsided = .5f;

    readonly (Vector3 Head, Vector3[] Hands)[] bodies =
    [
        .. Enumerable.Range(0, people).Select(i => (
            bodyOf(i, CharacterBodyType.Head), new[] { bodyOf(i, CharacterBodyType.LeftHand), bodyOf(i, CharacterBodyType.RightHand) })),
    ];

    /// <summary>0 for a picture without a fault.</summary>
    /// <param name="lens">Degrees from top to bottom.</param>
    public float FaultsOf(Vector3 camera, Vector3 aim, float lens)
    {
        var ahead = Vector3.Normalize(aim - camera);
        var right = Vector3.Normalize(Vector3.Cross(ahead, Vector3.UnitY));
        var up = Vector3.Cross(right, ahead);
        float half = MathF.Tan(float.DegreesToRadians(lens / 2)), faults = 0, aside = 0;
        int seen = 0;
        for (int i = 0; i < people; i++)
        {
            var (head, hands) = bodies[i];
            bool isShown = shown.Contains(i);
            float taller = isShown && shown.Length == 1 ? 0 : Taller;
            if (isShown || Room(head) > -HalfShoulders)
            {
                if (Room(head) < HalfShoulders || RoomAbove(head) < Hair + taller) faults += CutBody;
                foreach (var hand in hands)
                    if (hand.Y > head.Y && (Room(hand) < Fingers || RoomAbove(hand) < Fingers + taller)) faults += LostHand;
                aside += See(head).X / (See(head).Z * half * Aspect);
                seen++;
            }
            else if (hands.Any(hand => Room(hand) > -HalfHand)) faults += CutHand;
            if (isShown && See(FaceOf(i)).Y < 0) faults += LowFace;
            if (!isShown && hands.Append(head).Any(Hides)) faults += Hidden;
        }
        return faults + MathF.Abs(aside / seen) * Lopsided;

        Vector3 FaceOf(int who) => bodies[who].Head + new Vector3(0, Face, 0);

        // To the right, up and ahead of the camera.
        Vector3 See(Vector3 place) => new(Vector3.Dot(place - camera, right), Vector3.Dot(place - camera, up), Vector3.Dot(place - camera, ahead));

        // Metres to the nearer side of the picture; below 0 outside.
        float Room(Vector3 place) => See(place) is { Z: > 0 } seen ? seen.Z * half * Aspect - MathF.Abs(seen.X) : -1;

        float RoomAbove(Vector3 place) => See(place).Z * half - See(place).Y;

        bool Hides(Vector3 place) => See(place) is { Z: > 0 } before && shown.Any(i =>
        {
            var face = See(FaceOf(i));
            return before.Z < face.Z
                && Vector2.Distance(new(before.X * face.Z / before.Z, before.Y * face.Z / before.Z), new(face.X, face.Y)) < HalfFace;
        });
    }
}
