namespace DaluFramework;

/// <summary>Draws each new dialog above all that are still there, closing ones included.</summary>
public static class ModalViewDepthManager
{
    static readonly List<ModalView> ModalViews = [];

    public static void SetModalViewDepth(ModalView modalView)
    {
        ModalViews.RemoveAll(static view => view.Alive() == null);
        int lower = (int)LayerDepth.ModalBase;
        foreach (var view in ModalViews) lower = Math.Max(lower, (int)view.DepthUpperBound + 1);
        modalView.DepthLowerBound = (LayerDepth)lower;
        ModalViews.Add(modalView);
    }

    /// <summary>Of a view's own layers, the one above the given one.</summary>
    public static int NextModalCameraDepth(int depth) => depth + 1;
}
