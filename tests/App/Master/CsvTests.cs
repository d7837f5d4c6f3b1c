/*
 * Checks that Csv.Read turns text into typed rows, and that faulty text ends in a FormatException
 * which begins with file and line.
 */
using Vemlo;

namespace Tests.App.Master;

public sealed class CsvTests
{
    [Fact]
    public void Rows_are_read_from_text()
    {
        // Holds a comma, doubled quotes and a line break inside quotes, and an empty line that
        // gives no row. The empty cells of row 8 leave their fields at the defaults.
        const string Text = "Id,Name,Easy,SelectionWeight,TrainingRecordType\r\n7,\"腕, \"\"肩\"\"\nと胸\",yes,1.5,Time\r\n\r\n8,,no,,";
        Assert.Equal(
            [new(7, Name: "腕, \"肩\"\nと胸", Easy: true, SelectionWeight: 1.5f, TrainingRecordType: TrainingRecordType.Time), new(8)],
            Csv.Read<TrainingAnimation>(Text, "exercises.csv"));
    }

    [Theory]
    [InlineData("Id,Value\n1,2\n3,x", "a.csv(3): Value: ")]
    [InlineData("Id,Value\n99999999999999999999,2", "a.csv(2): Id: ")]
    [InlineData("Id,Price\n1,2", "a.csv(1): Award has no field \"Price\".")]
    [InlineData("Id,Name\n1,\"a\nb\"\n2", "a.csv(4): There are 1 cells, but 2 columns.")]
    [InlineData("Id,Name\n1,\"a\n", "a.csv(2): A quote stays open.")]
    public void Faults_are_named_with_their_line(string text, string message) =>
        Assert.StartsWith(message, Assert.Throws<FormatException>(() => Csv.Read<Award>(text, "a.csv")).Message);
}
