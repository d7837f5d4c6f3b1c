using DaluFramework;
using Engine;
using R3;
using Vemlo;

namespace Gallery;

/// <summary>Somebody tunes something by eye: a sheet with a table of sliders, and buttons beside it.</summary>
sealed class Desk
{
    const int Row = 46, Column = 178, Names = 130;

    readonly Slider[] sliders;
    readonly Text[] values;
    readonly int columns;
    readonly List<Action> dials = [];

    public Desk(string[] columns, string[] rows, params (string Text, Action Press)[] buttons)
    {
        this.columns = columns.Length;
        int height = 10 + Row * (rows.Length + 1), width = Names + Column * columns.Length;
        int inColumn = Math.Min(buttons.Length, rows.Length + 1), beside = (buttons.Length + inColumn - 1) / inColumn, button = (height - 14) / inColumn;
        string titles = string.Concat(columns.Select((name, i) => $"<Text at='{Names + i * Column},10 172x36' text='{name}' fontSize='22' weight='900' />"));
        string table = string.Concat(rows.Select((name, row) => $"<Text at='24,{Row * (row + 1)} 100x44' text='{name}' fontSize='22' weight='900' />"
            + string.Concat(columns.Select((_, i) => $"<NumberSlider at='{Names + i * Column},{Row * (row + 1)} 108x44' /> "
                + $"<Text name='Value' at='{Names + 120 + i * Column},{Row * (row + 1)} 54x44' fontSize='20' />"))));
        string side = string.Concat(buttons.Select((b, i) =>
            $"<Button name='Press' at='R{(beside - i / inColumn) * 126 + 10},{10 + i % inColumn * button} 120x{button - 6}' kind='{(i == 0 ? "yellow" : "slate")}' text='{b.Text}' type='22' />"));
        var sheet = new Template($"<Box fill='0'> <InterfaceLayer /> <Image at='20,B{height + 14} {width + 126 * beside + 20}x{height}' sprite='sheet'> {titles} {table} {side} </Image> </Box>",
            "desk").Instantiate();
        (sliders, values) = ([.. sheet.FindAll<Slider>()], [.. sheet.FindAll<Text>().Where(text => text.Object.Name == "Value")]);
        foreach (var (view, press) in sheet.FindAll<ButtonView>().Zip(buttons)) view.OnClickObservable.Subscribe(_ => press.Press());
    }

    /// <summary>Lets a slider turn something.</summary>
    public void Connect(int row, int column, float maximum, Func<float> get, Action<float> set)
    {
        var (slider, value) = (sliders[row * columns + column], values[row * columns + column]);
        slider.Maximum = maximum;
        slider.Changed += wanted =>
        {
            set(wanted);
            Show();
        };
        dials.Add(Show);
        Show();

        void Show()
        {
            slider.SetSilently(get());
            value.Value = $"{get() + 0:0.##}";
        }
    }

    /// <summary>Shows what has changed without the sliders.</summary>
    public void Refresh()
    {
        foreach (var show in dials) show();
    }
}
