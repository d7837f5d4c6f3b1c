using Engine;
using Tavit;
using Tavit.LipSyncPlaybackTest;
using Vemlo;

namespace Gallery;

/// <summary>Lists what a column can play, below a button that stops it. What plays stands out, or the stop while nothing does.</summary>
sealed class PlaybackList(SceneObject page)
{
    readonly RowList list = page.Find<RowList>(inactive: true)!;
    readonly ActionButton stop = page.Transform.Find("Stop")!.Object.Get<ActionButton>()!;
    PlaybackColumn? column;
    string marked = "";

    /// <param name="items">Which of the column's, in this order.</param>
    /// <param name="prepare">Loads what bears this name.</param>
    public void Show(PlaybackColumn column, int[] items, Func<string, Task> prepare, Func<int, (string Label, string Tooltip)> describe)
    {
        this.column = column;
        stop.OnPress = column.Stop;
        list.Show(items.Length, (row, i) =>
        {
            var (button, name) = (row.Get<ActionButton>()!, column.GetName(items[i]));
            var (label, tooltip) = describe(items[i]);
            button.Show(label, name == marked, tooltip);
            button.OnPress = () => Play(items[i], name).Forget();
        });
        Mark();

        async Task Play(int item, string name)
        {
            await prepare(name);
            column.Play(item);
        }
    }

    public void Update()
    {
        if (column != null && marked != column.ActiveName()) Mark();
    }

    void Mark()
    {
        marked = column!.ActiveName();
        stop.Show(PlaybackColumn.StopLabel, marked == "");
        list.Refill();
    }
}
