namespace DALU2.Live;

// Tracks that set one plain value for as long as a clip lasts.

public sealed class FloatTimelineTrack() : Track<FloatState>("Float");

public sealed class FloatTimelineClip : TellingClip<FloatState>
{
    [Authored] float _value;

    protected override void Tell(FloatState target, in TimelineFrame frame) => target.Set(_value);
}

public sealed class MaterialTimelineTrack() : Track<MaterialPropertySetter>("(None)");

public sealed class MaterialTimelineClip : TellingClip<MaterialPropertySetter>
{
    /// <summary>None stands for the scene's own, where that is known.</summary>
    [Authored] public Material? Material;

    protected override void Tell(MaterialPropertySetter target, in TimelineFrame frame) => target.SetMaterial(Material);
}

public sealed class MaterialPropertyTimelineTrack : Track<MaterialPropertySetter>;

/// <summary>Without a name or a type it says nothing.</summary>
public sealed class MaterialPropertyTimelineClip : TellingClip<MaterialPropertySetter>
{
    [Authored] public string PropertyName = "";
    [Authored] public MaterialPropertyType Type;
    [Authored] public float FloatValue;
    [Authored] public Color ColorValue;
    [Authored] public Vector4 VectorValue;
    [Authored] public Texture? TextureValue;

    PropertyId? id;

    protected override void Tell(MaterialPropertySetter target, in TimelineFrame frame)
    {
        if (Type == MaterialPropertyType.None || PropertyName == "") return;
        target.SetProperty(new(id ??= PropertyName, Type)
            { FloatValue = FloatValue, ColorValue = ColorValue, VectorValue = VectorValue, TextureValue = TextureValue });
    }
}

/// <summary>Moves a whole thing, which stands where it stood before when the timeline ends.</summary>
public abstract class PlaceTrack(string clipName) : Track(clipName)
{
    protected override void Release(object? target) => (target as SceneObject)?.Get<KeptPlace>()?.Rest();
}

/// <summary>Where a thing stood before a timeline moved it.</summary>
sealed class KeptPlace : Component
{
    readonly Action face;
    Vector3 position, scale, turn;
    Quaternion rotation;

    public KeptPlace() => face = Face;

    protected override void OnCreated() => (position, rotation, scale) = (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);

    /// <summary>Later in this frame, since the camera hasn't moved yet.</summary>
    /// <param name="turn">Degrees away from it.</param>
    public void FaceCamera(Vector3 turn)
    {
        this.turn = turn;
        LiveStageObjectManager.Instance.AddOneFrameLateUpdateFunction(face);
    }

    void Face()
    {
        // A timeline that has ended since then has put it back.
        if (IsAlive) Transform.Rotation = LiveApplication.Instance.MainCamera.Transform.Rotation * Turn.FromAngles(turn);
    }

    public void Rest()
    {
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = (position, rotation, scale);
        DestroyNow();
    }
}

public sealed class RotationTimelineTrack() : PlaceTrack("Rotation");

/// <summary>Turns a thing, or keeps its face to the camera.</summary>
public sealed class RotationTimelineClip : TellingClip<SceneObject>
{
    [Authored] public bool FollowCamera;
    /// <summary>Degrees; with the camera the second one counts.</summary>
    [Authored] public Vector3 Rotation, AdditionalRotation;

    protected override void Tell(SceneObject target, in TimelineFrame frame)
    {
        var place = target.GetOrAdd<KeptPlace>();
        if (!FollowCamera) target.Transform.LocalRotation = Turn.FromAngles(Rotation);
        else if (LiveStageObjectManager.HasInstance) place.FaceCamera(AdditionalRotation);
    }
}

public sealed class TransformTimelineTrack() : PlaceTrack("Transform");

public sealed class TransformTimelineClip : TellingClip<SceneObject>
{
    /// <summary>Place and turn are within the parent; otherwise in the world. The size is always its own.</summary>
    [Authored] public bool IsLocalSpace = true;
    [Authored] public Vector3 LocalPosition, LocalRotation, LocalScale = Vector3.One;
    [Authored] public bool ApplyPosition = true, ApplyRotation = true, ApplyScale = true;

    protected override void Tell(SceneObject thing, in TimelineFrame frame)
    {
        var target = thing.GetOrAdd<KeptPlace>().Transform;
        var turn = Turn.FromAngles(LocalRotation);
        if (IsLocalSpace)
        {
            if (ApplyPosition) target.LocalPosition = LocalPosition;
            if (ApplyRotation) target.LocalRotation = turn;
        }
        else
        {
            if (ApplyPosition) target.Position = LocalPosition;
            if (ApplyRotation) target.Rotation = turn;
        }
        if (ApplyScale) target.LocalScale = LocalScale;
    }
}

/// <summary>What is sung, for those who make a show; nothing plays it.</summary>
public sealed class LyricsTimelineTrack() : Track("-")
{
    protected override MixerBehaviour CreateMixer()
    {
        foreach (var clip in Clips)
            if (clip.Asset is LyricsTimelineClip lyrics) clip.DisplayName = lyrics.Text == "" ? "-" : lyrics.Text;
        return new();
    }
}

public sealed class LyricsTimelineClip : ClipAsset
{
    [Authored] public string Text = "";

    protected override ClipBehaviour? CreateBehaviour() => null;
}

/// <summary>Marks where a movie covers the stage; the player of movies reads it.</summary>
public sealed class FullMovieTimelineTrack() : Track("(None)");

public sealed class FullMovieTimelineClip : ClipAsset
{
    protected override ClipBehaviour? CreateBehaviour() => null;
}
