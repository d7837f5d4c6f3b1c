using Engine;

namespace DALU2.Live;

/// <summary>A clip that says the same in every frame that it covers. Whatever it changed stays so when it ends.</summary>
public abstract class TellingClip : ClipAsset
{
    /// <param name="isFirst">The clip has just begun, or begun again.</param>
    protected abstract void Tell(in TimelineFrame frame, bool isFirst);

    protected override ClipBehaviour CreateBehaviour() => new Teller(this);

    sealed class Teller(TellingClip clip) : ClipBehaviour
    {
        double lastTime = double.PositiveInfinity;

        protected override void OnFrame(in TimelineFrame frame)
        {
            bool isFirst = frame.Time < lastTime;
            lastTime = frame.Time;
            clip.Tell(in frame, isFirst);
        }
    }
}
