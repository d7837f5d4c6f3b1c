namespace DALU2.Live;

public enum PictureKind { Full = 0, Small = 1 }

/// <summary>Keeps its object for one kind of picture, as <see cref="PictureBudget"/> tells them apart.</summary>
public sealed class OnlyOn : Component
{
    [Authored] public PictureKind Pictures { get; private set; }

    protected override void OnCreated() => Object.Active &= PictureBudget.IsSmall == (Pictures == PictureKind.Small);
}
