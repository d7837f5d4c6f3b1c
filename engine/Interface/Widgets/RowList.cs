namespace Engine;

/// <summary>
/// A long list with few objects: rows that leave the view on one side come back on the other with new content. It sits on the content of a
/// <see cref="ScrollArea"/>; its first child is the pattern for all rows.
/// </summary>
public sealed class RowList : Component
{
    /// <summary>Between rows.</summary>
    [Authored] float spacing = 4;
    readonly List<RectTransform> rows = [];
    readonly List<int> shown = [];
    Action<SceneObject, int>? fill;
    ScrollArea area = null!;
    int count;

    RectTransform Content => (RectTransform)Transform;

    /// <summary>Shows a list from its beginning.</summary>
    /// <param name="fill">Writes the item of an index into a row.</param>
    public void Show(int count, Action<SceneObject, int> fill)
    {
        (this.count, this.fill) = (count, fill);
        area.Position = default;
        Refill();
    }

    /// <summary>Writes all visible rows anew.</summary>
    public void Refill()
    {
        for (int i = 0; i < shown.Count; i++) shown[i] = -1;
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
        float pitch = rows[0].Size.Y + spacing, height = Math.Max(0, count * pitch - spacing);
        Content.Resize(Content.Size with { Y = height });
        float hidden = area.Position.Y, seen = ((RectTransform)area.Transform).Size.Y;
        int first = Math.Max(0, (int)MathF.Floor(hidden / pitch)), end = Math.Min(count, (int)MathF.Ceiling((hidden + seen) / pitch));
        while (rows.Count < end - first) Take((RectTransform)rows[0].Object.Copy(Transform).Transform);
        for (int i = 0; i < rows.Count; i++)
        {
            // Every row serves the items that leave the same rest, so each keeps its item for as long as that is in sight.
            int item = first + ((i - first) % rows.Count + rows.Count) % rows.Count;
            rows[i].Object.Active = item < end;
            if (item >= end || shown[i] == item) continue;
            shown[i] = item;
            rows[i].AnchoredPosition = rows[i].AnchoredPosition with { Y = -item * pitch - rows[i].Size.Y * (1 - rows[i].Pivot.Y) };
            fill(rows[i].Object, item);
        }
    }

    void Take(RectTransform row)
    {
        rows.Add(row);
        shown.Add(-1);
        row.AnchorMin = row.AnchorMin with { Y = 1 };
        row.AnchorMax = row.AnchorMax with { Y = 1 };
    }
}
