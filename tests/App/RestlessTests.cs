namespace Tests.App;

/// <summary>
/// Plays the real game for some days with whatever a restless player might do. It finds what no other test thought of: give the gallery another seed and
/// more time now and then ("--restless FOLDER --seed 7 --seconds 600"). What goes wrong names its seed.
/// </summary>
public sealed class RestlessTests : DeviceTest
{
    [Fact]
    public async Task Whatever_is_tapped_and_typed_there_is_a_way_home_and_no_day_is_lost()
    {
        PlayedGame.SaveBeginner();
        var (isDone, complaints) = await PlayedGame.Play("restless", Folder);
        Assert.True(isDone, string.Join('\n', complaints));
    }
}
