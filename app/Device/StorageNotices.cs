using DALU2;

namespace Vemlo;

/// <summary>What the player reads when the disk with his record fails him, with a way on each time.</summary>
static class StorageNotices
{
    const string Title = "セーブデータ";

    static bool knowsOfFullDisk;

    /// <summary>His folder, as short as he knows it.</summary>
    static string Place => Environment.GetFolderPath(Environment.SpecialFolder.UserProfile) is { Length: > 1 } home && DataFolder.Root.StartsWith(home + Path.DirectorySeparatorChar, StringComparison.Ordinal)
        ? "~" + DataFolder.Root[home.Length..] : DataFolder.Root;

    /// <summary>Opens his record, or asks what to do when it can't be read.</summary>
    /// <returns>False when he leaves it as it is: then the game can't go on.</returns>
    public static async Task<bool> OpenRecord()
    {
        try
        {
            _ = GameData.Instance;
        }
        catch (InvalidDataException e)
        {
            Log.Error("The player's record can't be read.", e);
            CommonSeManager.Instance.PlayOpenEffect();
            int chosen = await GlobalDialogPresenter.ShowModalAsync("これまでの記録が読めません。\nはじめから始めることもできます。\n"
                + $"今のファイルは、別の名前で残しておきます。\n\n{Place}", Title, [GlobalDialogButton.No("閉じる"), GlobalDialogButton.Yes("はじめから")]);
            if (chosen != 1) return false;
            GameData.SetAside();
            // He knows all that there is to know.
            Preferences.Found = null;
        }
        await TellOfDamage();
        return true;
    }

    static async Task TellOfDamage()
    {
        if (Preferences.Found is not { } damage) return;
        Preferences.Found = null;
        CommonSeManager.Instance.PlayOpenEffect();
        await GlobalDialogPresenter.ShowModalAsync("セーブデータの一部がこわれていました。\n"
            + (damage.IsMended ? "ひとつ前の保存から、つづきを始めます。" : "読めるところだけで始めます。")
            + $"\nこわれたファイルは、ここに残してあります。\n\n{Place}", Title,
            [GlobalDialogButton.No("閉じる")]);
    }

    /// <summary>Says once that nothing can be saved any more, and again when that happens anew.</summary>
    public static async Task TellOfFullDisk()
    {
        if (!Preferences.IsRefused) knowsOfFullDisk = false;
        if (!Preferences.IsRefused || knowsOfFullDisk) return;
        knowsOfFullDisk = true;
        CommonSeManager.Instance.PlayOpenEffect();
        await GlobalDialogPresenter.ShowModalAsync("いま、記録を保存できません。\nディスクの空きを作ってください。\n"
            + "ゲームを閉じないかぎり記録は残り、\n空きができしだい保存されます。", Title, [GlobalDialogButton.No("閉じる")]);
    }
}
