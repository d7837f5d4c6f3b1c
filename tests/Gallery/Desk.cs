/*
 * Builds a panel for tuning values from markup that is put together in code. The constructor lays
 * out a table with a dial in every cell, written row by row, and the buttons in columns to its
 * right. Connect finds a cell's dial by that same order and ties it to a getter and a setter;
 * until then the slider moves nothing. Refresh has the connected dials read their getters again.
 */
using R3;

namespace Gallery;

/// <summary>For tuning by eye: a sheet with a table of sliders, and buttons beside it. Dragging beside the sheet turns him.</summary>
sealed class Desk
{
    const int Row = 46, Column = 178, Names = 130;

    readonly SceneObject sheet;
    readonly int columns;
    readonly List<Dial> dials = [];

    public Notice Notice { get; } = Notice.Create();

    public Desk(string[] columns, string[] rows, params (string Text, Action Press)[] buttons)
    {
        this.columns = columns.Length;
        int height = 10 + Row * (rows.Length + 1), width = Names + Column * columns.Length;
        // The buttons take as many columns as they need, rounded up. Seven buttons beside 3 rows:
        // inColumn is 4, beside (7 + 3) / 4 = 2, button (194 - 14) / 4 = 45. At least one button
        // is needed, as inColumn is a divisor.
        int inColumn = Math.Min(buttons.Length, rows.Length + 1), beside = (buttons.Length + inColumn - 1) / inColumn, button = (height - 14) / inColumn;
        string titles = string.Concat(columns.Select((name, i) => $"<Text at='{Names + i * Column},10 172x36' text='{name}' fontSize='22' weight='900' />"));
        string table = string.Concat(rows.Select((name, row) => $"<Text at='24,{Row * (row + 1)} 100x44' text='{name}' fontSize='22' weight='900' />"
            + string.Concat(columns.Select((_, i) => Dial.Markup(Names + i * Column, Row * (row + 1), 174)))));
        // Columns fill from top to bottom and from left to right. The place counts from the right
        // edge, so with two columns the first stands at R262 and the second at R136.
        string side = string.Concat(buttons.Select((b, i) => $"""
            <Button name="Press" at="R{(beside - i / inColumn) * 126 + 10},{10 + i % inColumn * button} 120x{button - 6}"
              kind="{(i == 0 ? "yellow" : "slate")}" text="{b.Text}" type="22" />
            """));
        sheet = new Template($"""
            <Box fill="0"> <InterfaceLayer />
              <Image at="20,B{height + 14} {width + 126 * beside + 20}x{height}" sprite="sheet"> {titles} {table} {side} </Image>
            </Box>
            """, "desk").Instantiate();
        // Views and actions are paired by order alone, so the markup must keep the order of the
        // array.
        foreach (var (view, press) in sheet.FindAll<ButtonView>().Zip(buttons)) view.OnClickObservable.Subscribe(_ => press.Press());
    }

    /// <summary>Lets a slider turn something.</summary>
    public void Connect(int row, int column, float maximum, Func<float> get, Action<float> set) =>
        dials.Add(new(sheet, row * columns + column, get, set, maximum));

    /// <summary>Shows what has changed without the sliders.</summary>
    public void Refresh()
    {
        foreach (var dial in dials) dial.Show();
    }
}
