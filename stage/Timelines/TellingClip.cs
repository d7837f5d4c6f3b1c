using Engine;

namespace DALU2.Live;

/// <summary>A clip that says the same in every frame that it covers. Whatever it changed stays so when it ends.</summary>
public abstract class TellingClip : ClipAsset
{
    protected abstract void Tell(in TimelineFrame frame);

    protected override ClipBehaviour CreateBehaviour() => new Teller(this);

    sealed class Teller(TellingClip clip) : ClipBehaviour
    {
        protected override void OnFrame(in TimelineFrame frame) => clip.Tell(in frame);
    }
}
