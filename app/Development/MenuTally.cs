/*
 * Generates a number of training menus and reports on them as tab-separated tables. Of lets Draw
 * fill one tally from animation id to count, and TellExercises and TellParts then only read it.
 * TellParts sets those counts beside the number of animations that the player's chart permits, so
 * that a frequent part can be told from one with a large choice. The menus are never put into
 * GameData here.
 */
using System.Globalization;
using System.Text;
using Vemlo.Tables;

namespace Vemlo;

/// <summary>Draws menus as the player would get them, and tells how often each exercise and each part of the body came.</summary>
static class MenuTally
{
    /// <summary>
    /// Limits only what is printed; menus beyond it are still counted.
    /// </summary>
    const int MenusToShow = 10;

    /// <summary>
    /// Keeps the values from Arm to Trunk and drops those outside. Works depends on this, as it
    /// takes whatever it doesn't name for Trunk.
    /// </summary>
    static readonly TrainingProgramBodyParts[] Parts = [.. Enum.GetValues<TrainingProgramBodyParts>()
        .Where(part => part is >= TrainingProgramBodyParts.Arm and <= TrainingProgramBodyParts.Trunk)];

    static TrainingAnimationTable Exercises => MasterManager.Instance.Database.TrainingAnimationTable;

    /// <returns>What is written to the log: the first menus, how often each exercise came, and how much there is to choose from.</returns>
    public static string Of(int menus)
    {
        // Keeps the order in which exercises first came. OrderBy is stable, so exercises with
        // equal counts stay in that order in the table.
        var tally = new OrderedDictionary<long, int>();
        // The elements are evaluated from left to right, and Draw has to come first because it
        // fills the tally that the others read.
        string[] entries = [Draw(menus, tally), TellExercises(tally), TellParts(tally)];
        foreach (string entry in entries) Log.Info(entry);
        return string.Join('\n', entries);
    }

    static string Draw(int menus, OrderedDictionary<long, int> tally)
    {
        // One menu object serves for all runs; Generate renews its programs each time.
        var (menu, text) = (new TrainingMenu(), new StringBuilder());
        for (int run = 0; run < menus; run++)
        {
            menu.Generate();
            foreach (var program in menu.Programs)
            {
                foreach (var exercise in program.TrainingModels)
                    tally[exercise.TrainingAnimation.Id] = tally.GetValueOrDefault(exercise.TrainingAnimation.Id) + 1;
                // Each menu is one line: commas between the exercises of a program, a tab after
                // each program. DebugSceneView.Say widens its sheet when it finds a tab.
                if (run < MenusToShow) text.AppendJoin(',', program.TrainingModels.Select(exercise => exercise.Name)).Append('\t');
            }
            if (run < MenusToShow) text.Append('\n');
        }
        return text.ToString();
    }

    static string TellExercises(OrderedDictionary<long, int> tally)
    {
        var text = new StringBuilder("Id\tCount\tName\tType\tDifficulty\tParts\n");
        // The rarest come first. An exercise that was never drawn has no entry in the tally and so
        // no line.
        foreach (var (id, count) in tally.OrderBy(entry => entry.Value))
        {
            var row = Exercises.FindById(id);
            // The column stays empty for rows of the type Exercise; their parts are only counted
            // in TellParts.
            string parts = IsExercise(row) ? "" : string.Join(',', Parts.Where(part => Works(row, part)));
            text.Append(CultureInfo.InvariantCulture, $"{id}\t{count}\t{row.Name}\t{(TrainingType)row.TrainingTypeId}\t{Levels(row)}\t{parts}\n");
        }
        return text.ToString();
    }

    /// <summary>A part may come often because little else is there.</summary>
    static string TellParts(OrderedDictionary<long, int> tally)
    {
        // Filtered once by the present chart and used for the varieties alone; the counts come
        // from the tally.
        TrainingAnimation[] pool = [.. Exercises.All.Where(IsWanted)];
        var text = new StringBuilder("Training\n");
        foreach (var part in Parts) Tell(part, Came(part, isExercise: false), Varieties(part, isExercise: false));
        text.Append("\nExercise\n");
        foreach (var part in Parts) Tell(part, Came(part, isExercise: true), Varieties(part, isExercise: true));
        text.Append("\nSum\n");
        foreach (var part in Parts)
            Tell(part, Came(part, isExercise: false) + Came(part, isExercise: true),
                Varieties(part, isExercise: false) + Varieties(part, isExercise: true));
        return text.ToString();

        void Tell(TrainingProgramBodyParts part, int count, int varieties) =>
            text.Append(CultureInfo.InvariantCulture, $"{part}: {count}\tAnimation Variety: {varieties}\n");

        // The pattern with var always matches and only gives the row a name. An animation counts
        // for each part that it works: one drawn 5 times for arm and leg adds 5 to both, so the
        // parts can add up to more than was drawn.
        int Came(TrainingProgramBodyParts part, bool isExercise) =>
            tally.Where(entry => Exercises.FindById(entry.Key) is var row && Works(row, part) && IsExercise(row) == isExercise).Sum(entry => entry.Value);

        int Varieties(TrainingProgramBodyParts part, bool isExercise) => pool.Count(row => Works(row, part) && IsExercise(row) == isExercise);
    }

    static bool IsExercise(TrainingAnimation row) => row.TrainingTypeId == (int)TrainingType.Exercise;

    /// <summary>
    /// Flags that aren't set become empty texts and are filtered out, so easy and hard give
    /// "Easy,Hard" without a gap.
    /// </summary>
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
        // In small room mode a row that needs a large space is out at whatever difficulty.
        // Otherwise the flag of the chart's difficulty decides, and any value but Easy and Normal
        // is treated as Hard.
        return !(chart.SmallRoomMode == TrainingChartSmallRoomMode.On && row.LargeSpaceRequired) && chart.TrainingDifficulty switch
        {
            TrainingDifficulty.Easy => row.Easy,
            TrainingDifficulty.Normal => row.Normal,
            _ => row.Hard,
        };
    }
}
