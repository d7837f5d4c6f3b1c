using System.Globalization;

namespace Vemlo;

/// <summary>Says something and asks for a choice.</summary>
public sealed class GlobalDialogPresenter : DialogPresenter<GlobalDialogView>
{
    /// <summary>Assumed when telling how long a download will take.</summary>
    const float DownloadSpeedMbps = 40;

    /// <summary>For downloads that other people's lines have to carry too.</summary>
    public static readonly string[] LargeDownloadCautions =
        ["通信状況によりダウンロードに時間が掛かる場合があります", "容量が大きい場合、Wi-fi環境でのダウンロードを推奨します"];

    int result;
    bool isCloseTriggerDisabled;

    /// <returns>The id of the button that was chosen.</returns>
    /// <param name="closesBeside">A touch beside the window does what the back key does.</param>
    public static Task<int> ShowModalAsync(string text, string title, GlobalDialogButton[] dialogButtons, bool closesBeside = false) =>
        ShowModalAsync(text, title, null, dialogButtons, closesBeside);

    /// <param name="cautions">Small lines below the message; with them the back key chooses nothing.</param>
    public static async Task<int> ShowModalAsync(string text, string title, string[]? cautions, GlobalDialogButton[] dialogButtons, bool closesBeside = false)
    {
        using var dialog = await LoadAsync(text, title, cautions, dialogButtons);
        if (closesBeside) dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnSelectButton(GlobalDialogButton.CloseButtonId));
        await dialog.ShowModalAsync();
        return dialog.result;
    }

    public static Task<int> ShowModalAsync(string text) => ShowModalAsync(text, "", [GlobalDialogButton.No("閉じる")], closesBeside: true);

    public static async Task<GlobalDialogPresenter> LoadAsync(string text, string title, string[]? cautions, GlobalDialogButton[] dialogButtons)
    {
        var dialog = new GlobalDialogPresenter { isCloseTriggerDisabled = cautions != null };
        await dialog.LoadViewAsync();
        dialog.View.Initialize(text, title, cautions ?? [], dialogButtons);
        dialog.SubscribeEventToTask(dialog.View.ButtonEvent, dialog.OnSelectButton);
        return dialog;
    }

    /// <summary>Asks whether to fetch so much.</summary>
    /// <param name="yesOnly">There is nothing to choose, only to know.</param>
    /// <param name="cautions">Instead of the usual one.</param>
    public static async Task<bool> PromptAdditionalResourcesDownload(long resourcesSize, bool yesOnly, string[]? cautions = null)
    {
        string message = $"約{ByteSizeFormatter.ByteWithUnit(resourcesSize)}のデータをダウンロードします。"
            + $"{(yesOnly ? "" : "\n続行しますか？")}\n(推定ダウンロード時間: 約{DurationOf(resourcesSize)})";
        GlobalDialogButton[] buttons = yesOnly ? [GlobalDialogButton.Yes()] : [GlobalDialogButton.No(), GlobalDialogButton.Yes()];
        return await ShowModalAsync(message, "確認", cautions ?? ["通信状況によって時間が掛かる場合があります"], buttons) == 1;
    }

    public static async Task<bool> PromptDeleteCache(long cacheSize) =>
        await ShowModalAsync($"約{ByteSizeFormatter.ByteWithUnit(cacheSize)}のキャッシュを削除します。\n続行しますか？", "確認",
            ["削除されたデータは次回プレイ時にダウンロードすることができます"], [GlobalDialogButton.No(), GlobalDialogButton.Yes()]) == 1;

    /// <summary>However it is closed, the store opens.</summary>
    public static async Task ShowUpdateModal(bool closesBeside = false)
    {
        if (await ShowModalAsync("ストアへ移動します。", "アプリを更新してください", [GlobalDialogButton.Yes("OK", 0)], closesBeside) == 0) BrowserUtil.OpenStore();
    }

    public static Task ShowDataUpdateModal() => Inform("データ更新", "データの更新がありました。タイトルへ移動します。");

    public static async Task ShowMaintenanceModal()
    {
        int chosen = await ShowModalAsync("現在メンテナンスを行っております。\n時間等は公式アカウントを\nご確認ください。", "メンテナンス中",
            [
                GlobalDialogButton.No("閉じる"),
                new(1, "公式アカウント", GlobalDialogButton.BackgroundColorType.Blue, GlobalDialogButton.TextColorType.White),
            ], closesBeside: true);
        if (chosen == 1) BrowserUtil.OpenOfficialAccount();
    }

    public static Task ShowAuthenticationErrorModal() =>
        Inform("エラー", "認証に失敗したため、現在アプリをご利用頂けません。\nサポートメニューからお問い合わせください。");

    public static Task ShowBannedModal() => Inform("エラー",
        "アプリの「禁止・不正行為」該当行為によりこのアカウントは停止されました。覚えのない場合は「お問い合わせ」よりご連絡ください");

    static Task Inform(string title, string text) => ShowModalAsync(text, title, [GlobalDialogButton.No("OK")], closesBeside: true);

    public static string DurationOf(long bytes)
    {
        float seconds = bytes * (1 / 1024f) * (1 / 1024f) * 8 / DownloadSpeedMbps;
        if (seconds <= 60) return string.Create(CultureInfo.InvariantCulture, $"{seconds:0.#}秒");
        // Rounded as a whole, so that there are never 60 seconds beside the minutes.
        long whole = (long)MathF.Round(seconds, MidpointRounding.AwayFromZero);
        return string.Create(CultureInfo.InvariantCulture, $"{whole / 60:N0}分{whole % 60}秒");
    }

    public override void OnBackKey()
    {
        if (!isCloseTriggerDisabled) ExecuteTask(() => OnSelectButton(GlobalDialogButton.CloseButtonId));
    }

    void OnSelectButton(int id)
    {
        if (id == GlobalDialogButton.CloseButtonId) CommonSeManager.Instance.PlayBackEffect(); else CommonSeManager.Instance.PlayOk2Effect();
        result = id;
        Close();
    }
}
