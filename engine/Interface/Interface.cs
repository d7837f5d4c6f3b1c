using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws all layers. Every graphic keeps its own quads; when anything has changed they are put together anew, and as long as nothing does the
/// same picture is drawn from the same buffer.
/// </summary>
public static class Interface
{
    static readonly List<InterfaceLayer> Layers = [];
    static readonly Atlas Atlas = new();
    static readonly Brush Brush = new(Atlas);
    static readonly InterfacePicture Picture = new();
    static bool isStale = true, isUnsorted;
    static int seenAtlas;

    static Interface() => Screen.Drawing += Draw;

    /// <summary>Layers from back to front.</summary>
    internal static IReadOnlyList<InterfaceLayer> Sorted
    {
        get
        {
            if (isUnsorted)
            {
                // Sorting must keep the order of equal ones.
                var sorted = Layers.OrderBy(l => l.Depth).ToArray();
                Layers.Clear();
                Layers.AddRange(sorted);
                isUnsorted = false;
            }
            return Layers;
        }
    }

    /// <summary>What the last picture cost: quads and calls to the graphics card.</summary>
    public static (int Quads, int Draws) Cost => Picture.Cost;

    /// <summary>How often quads were put together since the start; it stands still while the picture does.</summary>
    public static int Rebuilds { get; private set; }

    /// <summary>Reads what every screen needs. It may run on any thread while nothing is shown yet.</summary>
    public static void Prepare()
    {
        _ = StyleSheet.Current;
        foreach (int weight in (int[])[700, 800, 900]) Typefaces.Main(weight);
    }

    /// <summary>
    /// Works through the frame's input, pointer and keyboard in the order in which it came: what was typed before a click belongs to the field
    /// that had the focus before the click.
    /// </summary>
    internal static void Answer()
    {
        Focus.Refresh();
        for (int i = 0; i < Input.Events.Count; i++)
        {
            var input = Input.Events[i];
            Pointer.Answer(input);
            Focus.Answer(input);
        }
        Pointer.ShowCursor();
    }

    /// <summary>Brings the picture up to date without drawing it: layouts, texts, everything that was put off.</summary>
    public static void Refresh()
    {
        Layout.RefreshAll();
        // Pictures that were got ready in the meantime may have filled the atlas.
        if (!isStale && Atlas.Version == seenAtlas) return;
        isStale = true;
        // A full atlas begins anew, and then those drawn before must ask for their parts again.
        for (int i = 0; i < 4 && isStale; i++)
        {
            isStale = false;
            int version = Atlas.Version;
            Picture.Begin(Brush, Atlas);
            for (int k = 0; k < Sorted.Count; k++) Picture.Add(Sorted[k]);
            isStale |= Atlas.Version != version;
        }
        isStale = false;
        seenAtlas = Atlas.Version;
        Atlas.Settle();
        Rebuilds++;
    }

    static void Draw()
    {
        Canvas.Fit(Screen.Area.Width, Screen.Area.Height);
        Refresh();
        Picture.Draw();
    }

    /// <summary>A picture of the interface alone, laid out for any size: for tools that show screens without playing the game.</summary>
    public static SKBitmap Capture(int width, int height)
    {
        Canvas.Fit(width, height);
        Refresh();
        var target = RenderTexturePool.Rent(width, height, TextureFormat.Rgba8);
        Pipeline.SetTarget(target);
        Pipeline.Clear(Color.Clear, depth: false);
        Picture.Draw();
        var pixels = target.Read();
        RenderTexturePool.Return(target);
        return pixels;
    }

    /// <summary>What can be hit, from back to front.</summary>
    internal static IReadOnlyList<PointerTarget> Targets
    {
        get
        {
            Refresh();
            return Picture.Targets;
        }
    }

    internal static void Change() => isStale = true;

    internal static Task PrepareAsync<T>(IEnumerable<SizedDrawing<T>> drawings) => Task.WhenAll([.. drawings.Select(Atlas.PrepareAsync)]);

    internal static void Add(InterfaceLayer layer)
    {
        Layers.Add(layer);
        // While it was hidden, the window may have changed.
        (layer.Transform as RectTransform)?.Refit();
        Sort();
    }

    internal static void Remove(InterfaceLayer layer)
    {
        Layers.Remove(layer);
        Change();
    }

    internal static void Sort()
    {
        isUnsorted = true;
        Change();
    }

    internal static void Refit()
    {
        foreach (var layer in Layers) (layer.Transform as RectTransform)?.Refit();
        Atlas.Clear();
        Change();
    }

    /// <summary>Colours and looks may all be different.</summary>
    internal static void Restyle()
    {
        Atlas.Clear();
        Change();
    }
}
