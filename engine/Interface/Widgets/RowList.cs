namespace Engine;

/// <summary>
/// A long list with few objects: rows that leave the view on one side come back on the other with new content. Narrow ones stand side by side,
/// as many as fit, in the middle. It sits on the content of a <see cref="ScrollArea"/>; its first child is the pattern for all rows.
/// </summary>
public sealed class RowList : Component
{
    /// <summary>Between rows.</summary>
    [Authored] Vector2 spacing = new(4);
    /// <summary>Above the first line and below the last.</summary>
    [Authored] Vector2 margin;
    readonly List<RectTransform> rows = [];
    readonly List<int> shown = [];
    Action<SceneObject, int>? fill;
    ScrollArea area = null!;
    int count, columns;

    RectTransform Content => (RectTransform)Transform;

    /// <summary>Shows a list from its beginning.</summary>
    /// <param name="fill">Writes the item of an index into a row.</param>
    public void Show(int count, Action<SceneObject, int> fill)
    {
        (this.count, this.fill) = (count, fill);
        area.Position = default;
        Refill();
    }

    /// <summary>Moves the list so that an item stands in the middle of what is seen, as far as the list's ends allow.</summary>
    public void Reveal(int item)
    {
        float pitch = rows[0].Size.Y + spacing.Y, middle = margin.X + item / columns * pitch + rows[0].Size.Y / 2;
        area.Position = new(0, Math.Clamp(middle - ((RectTransform)area.Transform).Size.Y / 2, 0, area.MaxPosition.Y));
        Place();
    }

    /// <summary>Writes all visible rows anew.</summary>
    public void Refill()
    {
        Forget();
        Place();
    }

    protected internal override void OnCreated()
    {
        area = Transform.Parent?.Object.FindAbove<ScrollArea>() ?? throw new InvalidOperationException($"{this} needs a ScrollArea above.");
        if (Transform.Children.Count == 0) throw new InvalidOperationException($"{this} needs a row as its pattern.");
        Take((RectTransform)Transform.Children[0]);
    }

    protected internal override void OnLateUpdate() => Place();

    void Place()
    {
        if (fill == null) return;
        var pitch = rows[0].Size + spacing;
        int fitting = Math.Max(1, (int)((Content.Size.X + spacing.X) / pitch.X + .001f)), lines = (count + fitting - 1) / fitting;
        if (fitting != columns) Forget();
        columns = fitting;
        Content.Resize(Content.Size with { Y = margin.X + Math.Max(0, lines * pitch.Y - spacing.Y) + margin.Y });
        float hidden = area.Position.Y - margin.X, seen = ((RectTransform)area.Transform).Size.Y;
        int first = Math.Max(0, (int)MathF.Floor(hidden / pitch.Y)) * columns;
        int end = Math.Min(count, (int)MathF.Ceiling((hidden + seen) / pitch.Y) * columns);
        while (rows.Count < end - first) Take((RectTransform)rows[0].Object.Copy(Transform).Transform);
        for (int i = 0; i < rows.Count; i++)
        {
            // Every row serves the items that leave the same rest, so each keeps its item for as long as that is in sight.
            int item = first + ((i - first) % rows.Count + rows.Count) % rows.Count;
            rows[i].Object.Active = item < end;
            if (item >= end || shown[i] == item) continue;
            shown[i] = item;
            Put(rows[i], item % columns, margin.X + item / columns * pitch.Y, pitch.X);
            fill(rows[i].Object, item);
        }
    }

    /// <summary>A row that stretches over the list's width does so by its own anchors.</summary>
    void Put(RectTransform row, int column, float down, float pitch)
    {
        var place = row.AnchoredPosition with { Y = -down - row.Size.Y * (1 - row.Pivot.Y) };
        if (row.AnchorMin.X == row.AnchorMax.X) place.X = (column - (columns - 1) / 2f) * pitch + row.Size.X * (row.Pivot.X - .5f);
        row.AnchoredPosition = place;
    }

    void Forget()
    {
        for (int i = 0; i < shown.Count; i++) shown[i] = -1;
    }

    void Take(RectTransform row)
    {
        rows.Add(row);
        shown.Add(-1);
        bool isStretched = row.AnchorMin.X != row.AnchorMax.X;
        row.AnchorMin = new(isStretched ? row.AnchorMin.X : .5f, 1);
        row.AnchorMax = new(isStretched ? row.AnchorMax.X : .5f, 1);
    }
}
