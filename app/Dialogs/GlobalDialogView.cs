/*
 * Fills a dialog with a message, a title, a row of buttons and caution lines. Initialize makes one
 * copy of the button template for each button it is given, and a click on a copy sends that
 * button's Id through the shared subject behind ButtonEvent. A press beside the window comes out
 * separately as CloseEvent, so the listener can tell a choice from a dismissal. Initialize adds
 * its copies without removing earlier ones, so it is to be called once for a view.
 */
namespace Vemlo;

[TemplatePath("UI/Templates/Global/GlobalDialogView")]
public sealed class GlobalDialogView : DialogView
{
    const float LineHeight = 42;

    [Authored] Text _message = null!;
    [Authored] Text _title = null!;
    [Authored] RectTransform _buttonsArea = null!;
    [Authored] GlobalDialogButtonView _buttonTemplate = null!;
    [Authored] Text[] _cautionTexts = [];
    /// <summary>All that lies beside the window.</summary>
    [Authored] PointerTrigger _closeTrigger = null!;
    readonly Subject<int> buttonSubject = new();

    public Observable<int> ButtonEvent => buttonSubject;
    public Observable<Unit> CloseEvent => _closeTrigger.PointerDownEvent;

    public void Initialize(string message, string title, string[] cautions, GlobalDialogButton[] buttons)
    {
        // Turns the two characters backslash and n into a real line break. This has to come first,
        // because the height below is counted from the breaks.
        _message.Value = message.Replace("\\n", "\n");
        // A long message makes the window higher instead of its letters smaller.
        var size = _message.Rectangle.Size;
        // Two breaks make three lines and so a height of at least 126; a box that is already
        // higher keeps its height.
        _message.Rectangle.Size = size with { Y = Math.Max(size.Y, LineHeight * (_message.Value.Count(letter => letter == '\n') + 1)) };
        _title.Value = title;
        // The share is the width at which the buttons and the gaps between them just fill the
        // area: with a width of 580, a gap of 20 and three buttons it is 600 / 3 - 20 = 180. With
        // no buttons the floating-point division doesn't throw, and the loop never uses the
        // result.
        float gap = _buttonsArea.Object.Get<HorizontalLayout>()!.Spacing, share = (_buttonsArea.Size.X + gap) / buttons.Length - gap;
        foreach (var button in buttons)
        {
            var view = _buttonTemplate.Object.Copy(_buttonsArea).Get<GlobalDialogButtonView>()!;
            var place = (RectTransform)view.Transform;
            // Only narrows: a few buttons keep the template's width instead of being stretched.
            place.Size = place.Size with { X = Math.Min(place.Size.X, share) };
            view.SetText(button.Text, button.textColor);
            view.SetBackgroundColor(button.backgroundColor);
            // The next step answers to the same key as on every page; where nothing is to be decided, the only button does.
            if (button.backgroundColor == GlobalDialogButton.BackgroundColorType.Yellow || buttons.Length == 1) view.Object.Add<KeyPress>();
            view.Object.Active = true;
            view.OnClickObservable.Subscribe(_ => buttonSubject.OnNext(button.Id));
        }
        for (int i = 0; i < _cautionTexts.Length; i++)
        {
            _cautionTexts[i].Transform.Parent!.Object.Active = i < cautions.Length;
            if (i < cautions.Length) _cautionTexts[i].Value = cautions[i];
        }
    }
}

public sealed class GlobalDialogButtonView : ButtonView
{
    [Authored] Text _label = null!;
    [Authored] Image _image = null!;
    /// <summary>One for each <see cref="GlobalDialogButton.BackgroundColorType"/>.</summary>
    [Authored] Sprite[] _sprites = [];

    public void SetText(string text, GlobalDialogButton.TextColorType textColor)
    {
        _label.Value = text;
        _label.Paint = textColor switch
        {
            GlobalDialogButton.TextColorType.Blue => "blue",
            GlobalDialogButton.TextColorType.Red => "coral",
            _ => "white",
        };
    }

    /// <summary>
    /// Changes only the look, by halving the opacity; clicks are not touched here.
    /// </summary>
    public void SetEnabled(bool enabled) => _image.Color = Color.White.WithAlpha(enabled ? 1 : .5f);

    public void SetBackgroundColor(GlobalDialogButton.BackgroundColorType backgroundColor)
    {
        // Back to full opacity, which also undoes the faded look of SetEnabled(false).
        _image.Color = Color.White;
        // The enum's number is the index, so the sprites must lie in the order of the enum's
        // values.
        _image.Sprite = _sprites[(int)backgroundColor];
    }
}
