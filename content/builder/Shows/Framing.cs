using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>How well a camera's picture shows one performer among others: each of them should be whole from the chest up, or outside.</summary>
/// <param name="bodyOf">Where a part of a performer's body is at a moment.</param>
sealed class Framing(int people, int shown, Func<int, CharacterBodyType, Vector3> bodyOf)
{
    const float Aspect = 16f / 9;
    // Metres.
    const float HalfShoulders = .3f, HalfHand = .12f, Face = .1f, HalfFace = .3f, Hair = .36f;
    /// <summary>The others may be taller than the performer whose size the camera keeps to.</summary>
    const float Taller = .2f;
    // How much each fault counts.
    const float CutHand = .8f, CutBody = 1, Hidden = 2, CutHair = 2;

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
        float half = MathF.Tan(float.DegreesToRadians(lens / 2));
        var face = See(bodies[shown].Head + new Vector3(0, Face, 0));
        float faults = (IsBelowUpperEdge(bodies[shown].Head) ? 0 : CutHair) + (Room(bodies[shown].Head) > HalfShoulders ? 0 : CutBody);
        for (int i = 0; i < people; i++)
        {
            if (i == shown) continue;
            var (head, hands) = bodies[i];
            if (Room(head) > -HalfShoulders) faults += IsWhole(head) ? 0 : CutBody;
            else if (hands.Any(hand => Room(hand) > -HalfHand)) faults += CutHand;
            if (hands.Append(head).Any(Hides)) faults += Hidden;
        }
        return faults;

        // To the right, up and ahead of the camera.
        Vector3 See(Vector3 place) => new(Vector3.Dot(place - camera, right), Vector3.Dot(place - camera, up), Vector3.Dot(place - camera, ahead));

        // Metres to the nearer side of the picture; below 0 outside.
        float Room(Vector3 place) => See(place) is var seen && seen.Z > 0 ? seen.Z * half * Aspect - MathF.Abs(seen.X) : -1;

        bool IsWhole(Vector3 head) => Room(head) > HalfShoulders && IsBelowUpperEdge(head + new Vector3(0, Taller, 0));

        bool IsBelowUpperEdge(Vector3 head) => See(head + new Vector3(0, Hair, 0)) is var top && top.Y < top.Z * half;

        bool Hides(Vector3 place) => See(place) is { Z: > 0 } seen && seen.Z < face.Z
            && Vector2.Distance(new(seen.X * face.Z / seen.Z, seen.Y * face.Z / seen.Z), new(face.X, face.Y)) < HalfFace;
    }
}
