namespace Tavit.LipSync;

/// <summary>Vowels flow into each other as they are heard.</summary>
public class LipSyncher : VowelLipSyncher
{
    public enum DefaultMouthState
    {
        /// <summary>In silence the animation keeps the mouth.</summary>
        Animation = 0,
        /// <summary>In silence the mouth closes.</summary>
        DefaultBlendShape = 1,
    }

    [Authored] public LipSyncTargetMap? lipSyncTargetMap;
    [Authored] public DefaultMouthState defaultMouthState;

    LipSyncTargetCache? targets;
    BlendShapeBlender? mouth;
    bool isInitialized;

    /// <summary>Looks for the mouth of a character and moves it from now on. May be called again for another one.</summary>
    public void Initialize(SceneObject rootObject)
    {
        FindDefaultMouthRenderer(rootObject);
        SetUp();
        if (_player != null)
        {
            _player.StopWithoutRelease();
            audioAnalyzer.Attach(_player);
        }
        isInitialized = true;
    }

    public void FindDefaultMouthRenderer(SceneObject? rootObject = null)
    {
        mouthRenderer = FindPart(rootObject, MouthName);
        if (mouthRenderer == null) Log.Warning($"{Object.Name} FacialLipSyncher: SkinnedMeshRenderer が見つかりません: <b>{MouthName}</b>");
    }

    protected override void FindShapes()
    {
        targets = new(mouthRenderer?.Mesh, lipSyncTargetMap);
        mouth = targets.CanSpeak ? new(mouthRenderer!) : null;
        if (mouthRenderer != null && mouth == null) Log.Warning($"{Object.Name}: {MouthName} has none of the shapes for speaking.");
    }

    protected override void OnLateUpdate()
    {
        if (!isInitialized || mouth == null || mouthRenderer.Alive() == null || MathF.Abs(weight) < BlendShapeBlender.Tolerance) return;
        var heard = audioAnalyzer.Read().AtMostWhole;
        bool closes = defaultMouthState == DefaultMouthState.DefaultBlendShape;
        if (heard.Sum < BlendShapeBlender.Tolerance && !closes) return;
        float closed = targets!.ClosedBy(heard);
        if (closes) targets.Show(mouth, weight, heard, closed);
        else targets.Show(mouth, (1 - closed) * weight, heard);
    }
}
