namespace DaluFramework;

/// <summary>Lies above the root screen and freezes what is below it.</summary>
public abstract class ModalPresenter : Presenter
{
    public abstract ModalView View { get; }
}

/// <summary>A view in a band of layers of its own.</summary>
public abstract class ModalView : View
{
    public abstract LayerDepth DepthUpperBound { get; }

    /// <summary>Given when the view is shown.</summary>
    public abstract LayerDepth DepthLowerBound { set; }

    /// <summary>Nothing in it takes a press yet: whoever presses now meant what was there before.</summary>
    public bool IsAppearing { get; internal set; }

    internal static bool TakesPresses(SceneObject part) => part.FindAbove<ModalView>() is not { IsAppearing: true };
}
