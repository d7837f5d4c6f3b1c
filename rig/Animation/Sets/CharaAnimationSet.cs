namespace Tavit.Legacy;

/// <summary>A body clip with whatever belongs to it; they all run on its clock.</summary>
public sealed class CharaAnimationAsset
{
    [Authored] public AnimationClip skinAnimation = null!;
    [Authored] public MorphAnimation? blendShapeAnimation;
    [Authored] public OnOffPartsAnimation? onOffPartsAnimation;
    [Authored] public CharaCameraAnimation? cameraAnimation;
    /// <summary>Spring bones that the clip moves itself while he has them in his hand.</summary>
    [Authored] public CharaAnimatedDynamicsBonesList? animatedDynamicsBones;

    public string Name => skinAnimation.Name;
}

/// <summary>Animations that come and go together.</summary>
public sealed class CharaAnimationSet : DataAsset, IAssetSet<CharaAnimationAsset>
{
    [Authored] public CharaAnimationAsset[] animations = [];
    /// <summary>For figures that play named states instead of clips.</summary>
    [Authored] public AnimatorState[] animatorController = [];

    public IEnumerable<AnimationClip> Clips => animations.Select(animation => animation.skinAnimation);

    string IAssetSet<CharaAnimationAsset>.GetName() => Name;

    int IAssetSet<CharaAnimationAsset>.GetAssetCount() => animations.Length;

    string IAssetSet<CharaAnimationAsset>.GetAssetName(int index) => animations[index].Name;

    CharaAnimationAsset IAssetSet<CharaAnimationAsset>.GetAsset(int index) => animations[index];
}
