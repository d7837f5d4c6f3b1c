/*
 * Leads through a row of pictures with back and next buttons, and offers the OK button only on the
 * last one. The presenter holds the current index and the number of pages and refuses steps beyond
 * either end; the view lays the pages side by side and moves the whole row. Initialize must run
 * before ShowPage, because it measures the page width and creates the marks that Show relies on.
 */
namespace Vemlo;

/// <summary>Shows pictures page by page.</summary>
public sealed class SliderDialogPresenter : AudibleDialogPresenter<SliderDialogView>
{
    int slideIndex, count;

    public static async Task<SliderDialogPresenter> LoadAsync(IReadOnlyList<Sprite> sliderImages)
    {
        var dialog = new SliderDialogPresenter { count = sliderImages.Count };
        await dialog.LoadViewAsync();
        dialog.View.Initialize(sliderImages);
        dialog.SubscribeEventToTask(dialog.View.OkEvent, _ => dialog.OnClose());
        dialog.SubscribeEventToTask(dialog.View.BackEvent, _ => dialog.Move(-1));
        dialog.SubscribeEventToTask(dialog.View.NextEvent, _ => dialog.Move(1));
        return dialog;
    }

    async Task Move(int by)
    {
        // Steps past the ends are dropped before the sound: of three pages the last has index 2,
        // and 2 + 1 is not below 3.
        if (slideIndex + by < 0 || slideIndex + by >= count) return;
        // Moves on before the wait, so a step that arrives during the slide counts from the new
        // page.
        slideIndex += by;
        CommonSeManager.Instance.PlaySliderEffect();
        await View.ShowPage(slideIndex);
    }
}

[TemplatePath("UI/Templates/Common/SliderDialogView")]
public sealed class SliderDialogView : DialogView
{
    [Authored] ButtonView _okButton = null!;
    [Authored] ButtonView _backButton = null!;
    [Authored] ButtonView _nextButton = null!;
    [Authored] RectTransform _slidesTransform = null!;
    /// <summary>The mark of one page, with the children "on" and "off".</summary>
    [Authored] SceneObject _carousel = null!;
    [Authored] RectTransform _sliderRoot = null!;
    [Authored] Image _slider = null!;
    readonly List<SceneObject> carousels = [];
    float slideWidth;

    public Observable<Unit> OkEvent => _okButton.OnClickObservable;

    public Observable<Unit> BackEvent => _backButton.OnClickObservable;

    public Observable<Unit> NextEvent => _nextButton.OnClickObservable;

    public void Initialize(IReadOnlyList<Sprite> images)
    {
        // The distance from one page to the next, gap included. A root without a layout counts as
        // having no gap.
        slideWidth = ((RectTransform)_slider.Transform).Size.X + (_sliderRoot.Object.Get<HorizontalLayout>()?.Spacing ?? 0);
        foreach (var image in images)
        {
            var page = _slider.Object.Copy(_sliderRoot);
            page.Get<Image>()!.Sprite = image;
            page.Active = true;
            // One mark for each page, so the number of marks also serves as the number of pages in
            // Show.
            var mark = _carousel.Copy(_carousel.Transform.Parent);
            mark.Active = true;
            carousels.Add(mark);
        }
        Show(0);
    }

    public async Task ShowPage(int index)
    {
        Show(index);
        var offset = _slidesTransform.Offset;
        // Starts from where the row is now but aims at a place worked out from the index alone, so
        // errors can't add up. With a distance of 620, page 2 lies at -1240.
        await Tween.Run(_slidesTransform, offset.X, -index * slideWidth, .1f, Ease.OutQuad, x => _slidesTransform.Offset = offset with { X = x });
    }

    void Show(int index)
    {
        // With no pages the comparison is 0 >= -1, so the OK button still appears and the dialog
        // can be left.
        bool isLast = index >= carousels.Count - 1;
        _backButton.Object.Active = index > 0;
        _nextButton.Object.Active = !isLast;
        _okButton.Object.Active = isLast;
        for (int i = 0; i < carousels.Count; i++)
        {
            // Both children are found by name, so renaming them in the template breaks this line.
            carousels[i].Transform.Find("on")!.Object.Active = i == index;
            carousels[i].Transform.Find("off")!.Object.Active = i != index;
        }
    }
}
