/*
 * Places children in equal cells, line after line. Arrange, which Layout calls, has Count settle
 * columns and rows from the room inside the padding, lets FitTo resize the rectangle, and then
 * puts each child into its cell. The room is measured again after FitTo, because alignment shares
 * out what is left of the new size.
 */
namespace Engine;

public enum GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight }

public enum GridAxis { Horizontal, Vertical }

public enum GridConstraint { Flexible, FixedColumnCount, FixedRowCount }

/// <summary>Children in cells of one size, as many in a line as fit.</summary>
public sealed class GridLayout : Layout
{
    /// <summary>Zero takes the first child's size.</summary>
    [Authored] public Vector2 CellSize { get; set; }

    [Authored] public Vector2 Spacing { get; set; }

    [Authored] public GridCorner StartCorner { get; set; }

    /// <summary>The direction in which lines run.</summary>
    [Authored] public GridAxis StartAxis { get; set; }

    [Authored] public GridConstraint Constraint { get; set; }

    /// <summary>
    /// Matters only with a fixed Constraint; less than one is taken as one.
    /// </summary>
    [Authored] public int ConstraintCount { get; set; } = 1;

    protected override void Arrange(List<RectTransform> items)
    {
        if (items.Count == 0) return;
        var cell = CellSize == default ? items[0].Size : CellSize;
        Vector2 start = new(Padding.X, Padding.Y), end = new(Padding.Z, Padding.W), room = Rectangle.Size - start - end;
        bool isHorizontal = StartAxis == GridAxis.Horizontal;
        var (columns, rows) = Count(items.Count, cell, room);
        var needed = new Vector2(columns * (cell.X + Spacing.X), rows * (cell.Y + Spacing.Y)) - Spacing;
        // A flexible grid grows across its lines, one with fixed columns downwards, one with fixed
        // rows sideways.
        FitTo(needed + start + end, Constraint == GridConstraint.Flexible ? isHorizontal : Constraint == GridConstraint.FixedColumnCount);
        room = Rectangle.Size - start - end;
        var corner = start + Vector2.Max(Vector2.Zero, room - needed) * Align;
        for (int i = 0; i < items.Count; i++)
        {
            // With three columns and horizontal lines, i = 4 lands in column 1, row 1.
            int column = isHorizontal ? i % columns : i / rows, row = isHorizontal ? i / columns : i % rows;
            if (StartCorner is GridCorner.UpperRight or GridCorner.LowerRight) column = columns - 1 - column;
            if (StartCorner is GridCorner.LowerLeft or GridCorner.LowerRight) row = rows - 1 - row;
            // Must come before Put, which works out the position from the child's size.
            if (CellSize != default) items[i].Size = cell;
            Put(items[i], corner.X + column * (cell.X + Spacing.X), corner.Y + row * (cell.Y + Spacing.Y));
        }
    }

    (int Columns, int Rows) Count(int count, Vector2 cell, Vector2 room)
    {
        int given = Math.Max(1, ConstraintCount);
        // The last cell needs no gap, so one is added to the room: 320 with cells of 100 and gaps
        // of 10 gives 330 / 110 = 3. The .001 below keeps a rounding error from losing a cell.
        var fitting = (room + Spacing) / (cell + Spacing);
        int across = Constraint switch
        {
            GridConstraint.FixedColumnCount => given,
            GridConstraint.FixedRowCount => Lines(given),
            _ => StartAxis == GridAxis.Horizontal ? Math.Max(1, (int)(fitting.X + .001f)) : Lines(Math.Max(1, (int)(fitting.Y + .001f))),
        };
        int down = Constraint == GridConstraint.FixedRowCount ? given
            : Constraint == GridConstraint.Flexible && StartAxis == GridAxis.Vertical ? Math.Max(1, (int)(fitting.Y + .001f)) : Lines(across);
        return (across, down);

        // Rounds up: 7 children at 3 per line give 9 / 3 = 3 lines.
        int Lines(int perLine) => (count + perLine - 1) / perLine;
    }
}
