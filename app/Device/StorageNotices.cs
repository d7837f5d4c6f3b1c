namespace Vemlo;

/// <summary>
/// What the player reads when the disk with his record fails him, with a way on each time. Whatever happens is told as soon as nothing else is open, but
/// not while he trains.
/// </summary>
public sealed class StorageNotices : Component
{
    const string Title = "セーブデータ";

    Preferences.Damage? damage;
    bool isRefused, isTelling;

    /// <summary>Made before the game's first frame ends: what was found when the record was opened is told then.</summary>
    public static void Instantiate() => new SceneObject("StorageNotices").Add<StorageNotices>().Object.Keep();

    protected override void OnCreated()
    {
        Preferences.Mended += OnMended;
        Preferences.Refused += OnRefused;
    }

    protected override void OnDestroyed()
    {
        Preferences.Mended -= OnMended;
        Preferences.Refused -= OnRefused;
    }

    void OnMended(Preferences.Damage found) => damage = found;

    void OnRefused() => isRefused = true;

    protected override void OnUpdate()
    {
        if (damage == null && !isRefused || isTelling) return;
        if (Application.IsAtRest && Scene.FindAnywhere<TrainingPlayView>() == null) TellAll().Forget();
    }

    async Task TellAll()
    {
        isTelling = true;
        try
        {
            if (damage is { } found)
            {
                damage = null;
                await Tell(found.Aside == null ? $"セーブデータが見つかりませんでした。\n{BeginningAfter(found)}"
                    : $"セーブデータの一部がこわれていました。\n{BeginningAfter(found)}\nこわれたファイルは、ここに残してあります。\n\n{DataFolder.ShortName}");
            }
            // Meanwhile there may be room again.
            if (isRefused && Preferences.IsRefused)
                await Tell("いま、記録を保存できません。\nディスクの空きと権限を確かめてください。\nゲームを閉じないかぎり記録は残り、\n書けるようになりしだい保存されます。");
            isRefused = false;
        }
        finally
        {
            isTelling = false;
        }
    }

    static string BeginningAfter(Preferences.Damage damage) => damage.IsMended ? "ひとつ前の保存から、つづきを始めます。" : "読めるところだけで始めます。";

    static Task Tell(string text)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        return GlobalDialogPresenter.ShowModalAsync(text, Title, [GlobalDialogButton.No("閉じる")]);
    }

    /// <summary>Opens his record, or asks what to do when it can't be read.</summary>
    /// <returns>False when he leaves it as it is: then the game can't go on.</returns>
    public static async Task<bool> OpenRecord()
    {
        try
        {
            _ = GameData.Instance;
            return true;
        }
        catch (InvalidDataException e)
        {
            Log.Error("The player's record can't be read.", e);
            CommonSeManager.Instance.PlayOpenEffect();
            // Return answers neither: impatient players press it while the game starts.
            int chosen = await GlobalDialogPresenter.ShowModalAsync("これまでの記録が読めません。\nはじめから遊ぶこともできます。\n"
                + $"今のファイルは、別の名前で残しておきます。\n\n{DataFolder.ShortName}", Title, [GlobalDialogButton.No("閉じる"), new(1, "はじめから")]);
            if (chosen != 1) return false;
            GameData.SetAside();
            // He knows all that there is to know.
            if (Scene.FindAnywhere<StorageNotices>() is { } notices) notices.damage = null;
            return true;
        }
    }
}
