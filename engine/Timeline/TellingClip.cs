namespace Engine;

/// <summary>A clip that says the same in every frame that it covers. Whatever it changed stays so when it ends.</summary>
public abstract class TellingClip : ClipAsset
{
    protected abstract void Tell(in TimelineFrame frame);

    protected internal override ClipBehaviour CreateBehaviour() => new Teller(this);

    sealed class Teller(TellingClip clip) : ClipBehaviour
    {
        protected internal override void OnFrame(in TimelineFrame frame) => clip.Tell(in frame);
    }
}

/// <summary>Tells it to what its track is bound to. Without a target of the right kind it says nothing.</summary>
public abstract class TellingClip<TTarget> : TellingClip where TTarget : class
{
    protected sealed override void Tell(in TimelineFrame frame)
    {
        if (frame.Target is TTarget target) Tell(target, in frame);
    }

    protected abstract void Tell(TTarget target, in TimelineFrame frame);
}
