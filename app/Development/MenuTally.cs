using System.Globalization;
using System.Text;

namespace Vemlo;

/// <summary>Draws menus as the player would get them, and tells how often each exercise and each part of the body came.</summary>
static class MenuTally
{
    const int MenusToShow = 10;

    static readonly TrainingProgramBodyParts[] Parts = [.. Enum.GetValues<TrainingProgramBodyParts>()
        .Where(part => part is >= TrainingProgramBodyParts.Arm and <= TrainingProgramBodyParts.Trunk)];

    public static string Of(int menus)
    {
        var (menu, tally, text) = (new TrainingMenu(), new OrderedDictionary<long, int>(), new StringBuilder());
        for (int run = 0; run < menus; run++)
        {
            menu.Generate();
            foreach (var program in menu.Programs)
                foreach (var exercise in program.TrainingModels)
                    tally[exercise.TrainingAnimation.Id] = tally.GetValueOrDefault(exercise.TrainingAnimation.Id) + 1;
            if (run < MenusToShow)
                text.AppendLine(string.Join('\t', menu.Programs.Select(program => string.Join(',', program.TrainingModels.Select(exercise => exercise.Name)))));
        }
        text.AppendLine("\nId\tCount\tName\tType\tDifficulty\tParts");
        var table = MasterManager.Instance.Database.TrainingAnimationTable;
        foreach (var (id, count) in tally.OrderBy(entry => entry.Value))
        {
            var row = table.FindById(id);
            text.AppendLine(string.Create(CultureInfo.InvariantCulture,
                $"{id}\t{count}\t{row.Name}\t{(TrainingType)row.TrainingTypeId}\t{Levels(row)}\t{string.Join(',', Parts.Where(part => Works(row, part)))}"));
        }
        text.AppendLine("\nPart\tTraining\tExercise\tTo choose from");
        TrainingAnimation[] pool = [.. table.All.Where(IsWanted)];
        foreach (var part in Parts)
            text.AppendLine(string.Create(CultureInfo.InvariantCulture, $"{part}\t{Sum(part, false)}\t{Sum(part, true)}\t{pool.Count(row => Works(row, part))}"));
        string told = text.ToString();
        Log.Info(told);
        return told;

        int Sum(TrainingProgramBodyParts part, bool isExercise) => tally.Where(entry => table.FindById(entry.Key) is var row
            && Works(row, part) && row.TrainingTypeId == (int)TrainingType.Exercise == isExercise).Sum(entry => entry.Value);
    }

    static string Levels(TrainingAnimation row) =>
        string.Join(',', new[] { row.Easy ? "Easy" : "", row.Normal ? "Normal" : "", row.Hard ? "Hard" : "" }.Where(level => level != ""));

    static bool Works(TrainingAnimation row, TrainingProgramBodyParts part) => part switch
    {
        TrainingProgramBodyParts.Arm => row.Arm,
        TrainingProgramBodyParts.Leg => row.Leg,
        TrainingProgramBodyParts.Abs => row.Abs,
        TrainingProgramBodyParts.Spine => row.Spine,
        _ => row.Trunk,
    };

    /// <summary>Could the player get it with his chart?</summary>
    static bool IsWanted(TrainingAnimation row)
    {
        var chart = GameData.Instance;
        return !(chart.SmallRoomMode == TrainingChartSmallRoomMode.On && row.LargeSpaceRequired) && chart.TrainingDifficulty switch
        {
            TrainingDifficulty.Easy => row.Easy,
            TrainingDifficulty.Normal => row.Normal,
            _ => row.Hard,
        };
    }
}
