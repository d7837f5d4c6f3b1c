using DALU2;
using Tests.Client;
using Vemlo;
using LiveResourceHandler = Vemlo.LiveResourceHandler;

namespace Tests.App.Stage;

/// <summary>What the player is told when something for the stage doesn't come.</summary>
public sealed class LateAssetTests : DeliveryTest
{
    [Theory]
    [InlineData(Answer.Missing, ErrorMessage.AssetLoadFailedErrorMessage)]
    [InlineData(Answer.Stalled, ErrorMessage.AssetLoadTimeoutErrorMessage)]
    public void A_host_that_stands_still_is_told_apart_from_one_that_has_nothing(Answer answer, string message)
    {
        Loop.Wait(LoadCatalog(Publish(("talk/b", "motions/nod_1", 100_000))));
        // A busy machine is slow with the other, too.
        if (answer == Answer.Stalled) Web.Patience = TimeSpan.FromSeconds(.3);
        Server.Faults["talk/b"] = answer;
        using var assets = new LiveResourceHandler();
        assets.AddTalkAnimationModel(new(new(1, Motion: "nod", AssetAddress: "motions/nod")));
        Assert.Equal(message, Loop.Wait(Presenter.HandleException(assets.LoadAsync)).Message);
    }
}
