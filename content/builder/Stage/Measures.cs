namespace Content.Stage;

/// <summary>
/// The plan of the stage in metres, as its viewer sees it: x to his right, y up, z towards him. The instructor stands at the origin.
/// </summary>
static class Measures
{
    /// <summary>The arch: four lanes of the track rise from the ground and bend over it.</summary>
    public const float ArchDistance = 16, ArchInnerRadius = 3.55f, ArchWidth = 1.1f, ArchCentreHeight = 1.75f, ArchDepth = .45f;

    /// <summary>The stands follow the bend of the track.</summary>
    public const float BendCentre = -22, StandRadius = 30, RowDepth = .85f, RowHeight = .44f, BoardHeight = .9f, StandHalfAngle = 1.55f;
    public const int StandRows = 6;

    public const float BackdropRadius = 95, BackdropHalfAngle = .85f, BackdropBottom = -4, BackdropTop = 46;

    /// <summary>The screens beside the arch; their outer edges come towards the viewer.</summary>
    public const float WallBottom = .95f, WallTop = 4.35f, WallInner = 4.95f, WallInnerDistance = 17, WallOuter = 10.2f, WallOuterDistance = 15.4f;
}
