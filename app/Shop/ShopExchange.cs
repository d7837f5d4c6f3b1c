namespace Vemlo;

/// <summary>An exchange as the player goes through it: the question, the deed and the joy.</summary>
public static class ShopExchange
{
    /// <summary>Screens await it as one action, so that no second exchange can begin before the first one is over.</summary>
    /// <param name="pictures">Holds the picture of the goods.</param>
    /// <param name="onExchanged">Shows what has changed, before the joy begins.</param>
    public static async Task RunAsync(Goods goods, IAssetMap pictures, Action onExchanged)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using (var question = await ShopConfirmDialogPresenter.LoadAsync(goods, pictures))
            if (!await question.ShowModalAsync() || !new ShopModel().Exchange(goods)) return;
        onExchanged();
        await (goods.IsMusic
            ? DialogPresenter.ShowAndDisposeAsync(ShopBuyBgmAnimationPresenter.LoadAsync(goods))
            : DialogPresenter.ShowAndDisposeAsync(ShopBuyInstructorAnimationPresenter.LoadAsync(goods)));
    }
}
