namespace Vemlo;

/// <summary>Where help is found.</summary>
public sealed class SupportMenuDialogPresenter : AudibleDialogPresenter<SupportMenuDialogView>
{
    const string Subject = "【ヴェムロ】お問い合わせ";
    const string Body = "お問い合わせ内容: <こちらに記載してください>\n\n（※画像を挿入いただく際はメールに自動挿入される本文最下部（バージョンの下）に挿入してください。）\n\n"
        + "機種: {DEVICE_MODEL}\nOS: {OS}\nバージョン: {VERSION}\n※自動で挿入された情報は削除せずそのままお送りください。";

    public static async Task<SupportMenuDialogPresenter> LoadAsync()
    {
        var dialog = new SupportMenuDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.SubscribeEventToTask(dialog.View.ContactEvent, _ => dialog.OnContact());
        dialog.SubscribeEventToTask(dialog.View.TermsOfServiceEvent, _ => OnTermsOfService());
        dialog.SubscribeEventToTask(dialog.View.PrivacyPolicyEvent, _ => OpenPage(BrowserUtil.PrivacyPolicyUrl, "Privacy", "プライバシー"));
        dialog.SubscribeEventToTask(dialog.View.SupportEvent, _ => OpenPage(BrowserUtil.SupportURL, "Help", "サポート"));
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        return dialog;
    }

    async Task OnContact()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        string body = Body.Replace("\n", "<br>\n");
        if (BrowserUtil.OpenMailer(BrowserUtil.SupportMail, Subject, body, GameData.Instance.Name ?? "")) Close();
        else await Explain("Contact", "お問い合わせ");
    }

    static async Task OnTermsOfService()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        await ShowAndDisposeAsync(TermsOfServiceDialogPresenter.LoadAsync());
    }

    static async Task OpenPage(string address, string text, string title)
    {
        CommonSeManager.Instance.PlayOk1Effect();
        await Frames.Delay(.2);
        if (!BrowserUtil.Open(address)) await Explain(text, title);
    }

    /// <summary>What the game itself has to say where no page can be opened.</summary>
    static Task Explain(string text, string title) =>
        ShowAndDisposeAsync(TermsOfServiceDialogPresenter.LoadAsync($"Texts/Support/{text}", title));
}

[TemplatePath("UI/Templates/Title/SupportMenuDialogView")]
public sealed class SupportMenuDialogView : DialogView
{
    [Authored] ButtonView _contactButton = null!;
    [Authored] ButtonView _termsOfServiceButton = null!;
    [Authored] ButtonView _privacyPolicyButton = null!;
    [Authored] ButtonView _supportButton = null!;
    [Authored] ButtonView _closeButton = null!;

    public Observable<Unit> ContactEvent => _contactButton.OnClickObservable;
    public Observable<Unit> TermsOfServiceEvent => _termsOfServiceButton.OnClickObservable;
    public Observable<Unit> PrivacyPolicyEvent => _privacyPolicyButton.OnClickObservable;
    public Observable<Unit> SupportEvent => _supportButton.OnClickObservable;
    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;
}

/// <summary>A long text with one button.</summary>
public abstract class NoticeDialogPresenter<TView> : AudibleDialogPresenter<TView> where TView : NoticeDialogView
{
    /// <param name="title">Instead of the view's own.</param>
    protected async Task LoadTextAsync(string textResource, string? title = null)
    {
        await LoadViewAsync();
        View.Initialize(Resources.Load<string>(textResource) ?? "", title);
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
    }
}

public abstract class NoticeDialogView : DialogView
{
    [Authored] Text _title = null!;
    [Authored] Text _text = null!;
    [Authored] ButtonView _closeButton = null!;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    public void Initialize(string text, string? title)
    {
        if (title != null) _title.Value = title;
        _text.Value = text;
        _text.Rectangle.Size = _text.Rectangle.Size with { Y = _text.PreferredHeight };
    }
}

/// <summary>The terms of use, unless another text is named.</summary>
public sealed class TermsOfServiceDialogPresenter : NoticeDialogPresenter<TermsOfServiceDialogView>
{
    public static async Task<TermsOfServiceDialogPresenter> LoadAsync(string textResource = "Texts/Terms", string? title = null)
    {
        var dialog = new TermsOfServiceDialogPresenter();
        await dialog.LoadTextAsync(textResource, title);
        return dialog;
    }
}

[TemplatePath("UI/Templates/Title/TermsOfServiceDialogView")]
public sealed class TermsOfServiceDialogView : NoticeDialogView;

public sealed class CopyrightDialogPresenter : NoticeDialogPresenter<CopyrightDialogView>
{
    public static async Task<CopyrightDialogPresenter> LoadAsync()
    {
        var dialog = new CopyrightDialogPresenter();
        await dialog.LoadTextAsync("Texts/Rights");
        return dialog;
    }
}

[TemplatePath("UI/Templates/Title/CopyrightDialogView")]
public sealed class CopyrightDialogView : NoticeDialogView;
