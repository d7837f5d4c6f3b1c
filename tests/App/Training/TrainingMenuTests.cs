using Vemlo;

namespace Tests.App.Training;

public sealed class TrainingMenuTests : SmallGame
{
    /// <summary>Letters: s started, f all finished, r result seen, t next trainer chosen, S today stamped.</summary>
    [Theory]
    [InlineData(2, "", 0, TrainingMenu.MenuState.None)]
    [InlineData(2, "s", 0, TrainingMenu.MenuState.Started)]
    [InlineData(2, "sf", 0, TrainingMenu.MenuState.Result)]
    [InlineData(2, "sfS", 0, TrainingMenu.MenuState.Result)]
    [InlineData(2, "sfr", 0, TrainingMenu.MenuState.Finished)]
    [InlineData(2, "sft", 0, TrainingMenu.MenuState.Finished)]
    [InlineData(2, "s", 1, TrainingMenu.MenuState.None)]
    [InlineData(2, "sf", 1, TrainingMenu.MenuState.Result)]
    [InlineData(2, "sfr", 1, TrainingMenu.MenuState.None)]
    [InlineData(1, "s", 0, TrainingMenu.MenuState.Started)]
    [InlineData(1, "sf", 0, TrainingMenu.MenuState.Result)]
    [InlineData(1, "sfS", 0, TrainingMenu.MenuState.Finished)]
    [InlineData(1, "sf", 1, TrainingMenu.MenuState.None)]
    public void The_home_page_knows_what_comes_next(int version, string done, int daysLater, TrainingMenu.MenuState expected)
    {
        Assert.Equal(TrainingMenu.MenuState.None, TrainingMenu.GetMenuState());
        // Made before four in the morning, the menu belongs to the day that is ending.
        Now = new(2024, 1, 10, 3, 59, 0);
        Data.GenerateTrainingMenu();
        var menu = Data.TrainingMenu!;
        // Only records of earlier versions of the game hold such menus.
        if (version == 1) typeof(TrainingMenu).GetProperty("Version")!.SetValue(menu, 1);
        if (done.Contains('s')) menu.StartTrainingProgram();
        if (done.Contains('f')) FinishAllPrograms();
        if (done.Contains('r')) menu.SetTrainingResultDisplayed();
        if (done.Contains('t')) menu.SetNextTrainerSelected();
        if (done.Contains('S'))
        {
            GameDataUtil.AddStampCard(1);
            GameDataUtil.AddStampedDateTime(Now);
        }
        if (daysLater > 0) Now = Now.AddMinutes(1);
        Assert.Equal(expected, TrainingMenu.GetMenuState());
    }

    [Fact]
    public void A_day_is_stamped_once_and_with_its_own_date()
    {
        GameDataUtil.AddStampCard(1);
        Now = new(2024, 1, 10, 22, 0, 0);
        Data.GenerateTrainingMenu();
        FinishAllPrograms();
        Data.GenerateTrainingResultModel();
        Assert.Equal((1, Now), (GameDataUtil.GetStampCount(), GameDataUtil.GetLastTrainingDate()));

        // The menu was left open over night, and so was the first program: what counts is the day on which he does something.
        Data.GenerateTrainingMenu();
        Now = Now.AddDays(1);
        Data.TrainingMenu!.StartTrainingProgram();
        Assert.Equal(TrainingMenu.MenuState.Started, TrainingMenu.GetMenuState());
        Now = Now.AddDays(1);
        FinishAllPrograms();
        Assert.Equal((2, Now), (GameDataUtil.GetStampCount(), GameDataUtil.GetLastTrainingDate()));

        // Earlier versions of the game could end between the last program and its stamp.
        Now = new(2024, 1, 13, 22, 0, 0);
        Data.GenerateTrainingMenu();
        while (!Data.TrainingMenu!.IsFinalProgram) FinishProgram();
        Booking.BookProgram(Data, Play());
        Data.Save();
        Now = Now.AddDays(1);
        Data.GenerateTrainingResultModel();
        Restart();
        Data.GenerateTrainingResultModel();
        Assert.Equal((3, new(2024, 1, 13, 15, 0, 0)), (GameDataUtil.GetStampCount(), GameDataUtil.GetLastTrainingDate()));
    }
}
