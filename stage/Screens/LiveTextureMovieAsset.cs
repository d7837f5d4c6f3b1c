namespace DALU2.Live;

/// <summary>A flip-book: one texture holds all pictures, called cells, in rows from its upper left corner.</summary>
public sealed class LiveTextureMovieAsset : DataAsset
{
    [Authored] public Texture? Texture;
    /// <summary>In pixels, as drawn; the texture itself may have been made smaller since.</summary>
    [Authored] public int TextureWidth, TextureHeight, CellWidth, CellHeight;
    /// <summary>Pixels that are cut off on every side of a cell, so that its neighbours don't shine through.</summary>
    [Authored] public float ShrinkEdge = 1;
    /// <summary>Moves all cells, as a share of the texture: right and down.</summary>
    [Authored] public Vector2 UVOffset;
    /// <summary>Cells of the texture that come before the film.</summary>
    [Authored] public int CellIndexOffset;
    [Authored] public int CellCount = 1;
    /// <summary>Cells in a second.</summary>
    [Authored] public float Fps = 20;

    bool hasComplained;

    /// <summary>Says once when it isn't one: without sizes there are no cells.</summary>
    internal bool IsEmpty
    {
        get
        {
            bool isEmpty = CellCount < 1 || CellWidth < 1 || CellHeight < 1 || TextureWidth < CellWidth || TextureHeight < CellHeight;
            if (isEmpty && !hasComplained) Log.Error($"The film \"{Texture?.Name}\" has no cells: its sizes don't fit.");
            hasComplained |= isEmpty;
            return isEmpty;
        }
    }
}

/// <summary>Which cell of a flip-book is seen when, and where it lies.</summary>
public static class LiveTextureMovieUtil
{
    /// <summary>Keeps the end of a clip on the last cell.</summary>
    const float AlmostOne = .9999f;

    public static (Vector2 TopLeft, Vector2 TopRight, Vector2 BottomLeft, Vector2 BottomRight) CalcUV(LiveTextureMovieAsset asset, int cellIndex)
    {
        var cell = CalcCellUV(asset, cellIndex);
        float right = cell.X + cell.Z, top = cell.Y + cell.W;
        return (new(cell.X, top), new(right, top), new(cell.X, cell.Y), new(right, cell.Y));
    }

    /// <summary>Left, bottom, width and height of a cell in its texture. Numbers beyond the film go round.</summary>
    public static Vector4 CalcCellUV(LiveTextureMovieAsset asset, int cellIndex)
    {
        if (asset.IsEmpty) return default;
        int cell = Wrap(cellIndex, asset.CellCount) + asset.CellIndexOffset, columns = asset.TextureWidth / asset.CellWidth;
        float width = (float)asset.CellWidth / asset.TextureWidth, height = (float)asset.CellHeight / asset.TextureHeight;
        Vector2 edge = new(asset.ShrinkEdge / asset.TextureWidth, asset.ShrinkEdge / asset.TextureHeight);
        return new(asset.UVOffset.X + width * (cell % columns) + edge.X, 1 - height * (cell / columns + 1) - asset.UVOffset.Y + edge.Y,
            width - 2 * edge.X, height - 2 * edge.Y);
    }

    public static void CalcCellUVs(LiveTextureMovieAsset asset, List<Vector4> cells)
    {
        cells.Clear();
        for (int i = 0; i < asset.CellCount && !asset.IsEmpty; i++) cells.Add(CalcCellUV(asset, i));
    }

    /// <summary>Width ÷ height of what is seen of a cell.</summary>
    public static float CalcAspectRatio(LiveTextureMovieAsset asset) =>
        (asset.CellWidth - 2 * asset.ShrinkEdge) / (asset.CellHeight - 2 * asset.ShrinkEdge);

    /// <summary>For a film that runs freely. With an offset the number may lie beyond the film: see <see cref="Wrap"/>.</summary>
    /// <param name="speed">Below 0 it runs backwards from the last cell.</param>
    public static int CalcCellIndex(LiveTextureMovieAsset asset, float time, float speed, int frameOffset)
    {
        int cell = (int)MathF.Floor(time * speed * asset.Fps) + frameOffset;
        return speed >= 0 ? cell % asset.CellCount : asset.CellCount - 1 - -cell % asset.CellCount;
    }

    /// <summary>For a film that is stretched over a clip.</summary>
    /// <param name="rate">How much of the clip is over.</param>
    public static int CalcCellIndex(LiveTextureMovieAsset asset, float rate) => (int)MathF.Floor(asset.CellCount * rate * AlmostOne);

    /// <summary>How far it is from the cell to the next.</summary>
    public static float CalcMixRate(LiveTextureMovieAsset asset, float time, float speed) => Part(time * speed * asset.Fps);

    public static float CalcMixRate(LiveTextureMovieAsset asset, float rate) => Part(asset.CellCount * rate * AlmostOne);

    public static int Wrap(int cellIndex, int cellCount) => (cellIndex % cellCount + cellCount) % cellCount;

    static float Part(float time) => time - MathF.Floor(time);
}
