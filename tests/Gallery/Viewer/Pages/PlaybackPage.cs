using Tavit.LipSyncPlaybackTest;

namespace Gallery;

/// <summary>Lists what a column can play, below a button that stops it. What plays stands out, or the stop while nothing does.</summary>
abstract class PlaybackPage(SceneObject page) : ViewerPage(page)
{
    readonly ActionButton stop = page.Transform.Find("Stop")!.Object.Get<ActionButton>()!;
    PlaybackColumn? column;
    string marked = "";

    protected static string StopButton(string id, float top) => $"""
        <Image name="Stop" at="12,{top} {ViewerDesk.Width}x46" sprite="listRow.odd">
          <ActionButton _label="#{id}Stop" _selected="#{id}Stopped" _isMarked="false" />
          <Image id="{id}Stopped" fill="0" sprite="listRow.gold" takesPointer="false" />
          <Text id="{id}Stop" fill="0" fontSize="18" weight="900" align="0.5,0.5" />
        </Image>
        """;

    /// <param name="isWanted">Which of the column's names are listed.</param>
    /// <param name="prepare">Loads what bears a name.</param>
    protected void Show(PlaybackColumn? column, Func<string, bool> isWanted, Func<string, Task> prepare, Func<int, (string Label, string Tooltip)> describe)
    {
        this.column = column;
        if (column == null) return;
        stop.OnPress = column.Stop;
        int[] items = [.. Enumerable.Range(0, column.Count()).Where(i => isWanted(column.GetName(i)))];
        List.Show(items.Length, (row, i) =>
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
            // Once more from its beginning.
            if (name == marked) column.Stop();
            column.Play(item);
        }
    }

    public override void Update()
    {
        if (column != null && marked != column.ActiveName()) Mark();
    }

    void Mark()
    {
        marked = column!.ActiveName();
        stop.Show(PlaybackColumn.StopLabel, marked == "");
        List.Refill();
    }
}
