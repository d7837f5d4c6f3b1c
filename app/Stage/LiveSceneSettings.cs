namespace Vemlo;

/// <summary>How one kind of screen shows the instructor.</summary>
public sealed class LiveSceneSettingAsset : CameraPlacement
{
    [Authored] public LiveSceneType SceneType;
    /// <summary>He stands where he is put, wherever his motion would lead him.</summary>
    [Authored] public bool FixCharacterPosition;
    /// <summary>Tall ones lower their head a little to the camera, small ones lift it.</summary>
    [Authored] public bool CharacterLookAtEnabled;
    [Authored] public float CharacterLookAtTargetScale = 1;
    /// <summary>Degrees for each tenth of size above the target.</summary>
    [Authored] public float LargeCharacterLookAtAngle;
    [Authored] public float SmallCharacterLookAtAngle;
    [Authored] public LiveCharacterState CharacterState = new();
    [Authored] public LiveCameraState CameraState;
    /// <summary>The share of his way that the camera goes along.</summary>
    [Authored] public float CameraFollow;
    /// <summary>From where he is seen while he rests.</summary>
    [Authored] public CameraStand? RestShot;

    protected override LiveCameraState Camera => CameraState;
}

/// <summary>What some exercises change in the scenes that show them.</summary>
public sealed class LiveTrainingAnimationSceneSettingAsset : CameraPlacement
{
    [Authored] public int[] TrainingAnimationIds = [];
    [Authored] public LiveCharacterState CharacterStateOffset = new();
    /// <summary>In place of the offset for all, for the named instructors; the last one counts.</summary>
    [Authored] public List<LiveCharacterState> OverrideCharacterStateOffsets = [];
    [Authored] public LiveCameraState CameraStateOffset;
    /// <summary>His head stays as the exercise wants it.</summary>
    [Authored] public bool CharacterLookAtDisabled;
    /// <summary>The camera goes slowly around him, by so many degrees to each side.</summary>
    [Authored] public float CameraArc;
    /// <summary>With the other side he turns round, as the player would see his back, and is looked at from here.</summary>
    [Authored] public CameraStand? OtherSide;
    /// <summary>They are done after sunset, whatever light the scene has.</summary>
    [Authored] public bool IsInTheEvening;

    protected override LiveCameraState Camera => CameraStateOffset;

    public LiveCharacterState OffsetFor(int characterId)
    {
        var offset = CharacterStateOffset;
        foreach (var own in OverrideCharacterStateOffsets)
            if (own.TargetCharacterId == characterId) offset = own;
        return offset;
    }
}
