using Tavit.Legacy;

namespace Gallery;

/// <summary>Lets a man keep a face while he speaks, and say things without a voice.</summary>
[Runs(Late = LateOrder.BlendShapes)]
sealed class Mime : SubAnimControllerBase<MorphAnimation>
{
    const float BlendFrames = 5, FadeTime = .15f;
    /// <summary>Here lie the faces of what his body does; the mouth of his voice lies over them.</summary>
    const int BodyLayers = 2;

    readonly MorphAnimationInstance mouth = new();
    MultiBlendShapeAnimator face = null!;
    FacialPresetController presets = null!;

    /// <summary>The name of a preset; "" for none.</summary>
    public string KeptFace { get; set; } = "";

    protected override void OnCreated()
    {
        (face, presets) = (Object.Get<MultiBlendShapeAnimator>()!, Object.Get<FacialPresetController>()!);
        face.updateAutomatically = false;
        face.instances.Add(mouth);
    }

    /// <summary>One word after the other.</summary>
    public void Say(params string[] words)
    {
        Stop();
        foreach (string word in words) PlayQueued(word);
    }

    protected override void OnLateUpdate()
    {
        AdvanceAnimationQueue();
        if (CurrentAnimation is not { } word)
        {
            if (mouth.IsPlaying) mouth.FadeOut(FadeTime);
        }
        else if (mouth.Animation != word || mouth.IsFadingOut) mouth.SetAnimation(word, BlendFrames, looping: true);

        bool isKept = presets.ApplyPreset(KeptFace);
        if (isKept) face.SetWorkingWeightsFromRenderers();
        for (int layer = 0; layer < BodyLayers; layer++) face.GetLayer(layer)!.weight = isKept ? 0 : 1;
        face.enableAnimation = true;
        face.PerformUpdate();
    }
}
