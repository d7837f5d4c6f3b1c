namespace Tests.Engine.Interface;

/// <summary>Lays out and handles an interface without a window: one pixel is one unit, the canvas measures 1334 by 750.</summary>
public abstract class InterfaceTest : WorldTest, IDisposable
{
    protected InterfaceTest()
    {
        StyleSheet.Current = StyleSheet.Read("""
            <Style>
              <Colors ink="000000" shadow="00000033" selection="0000FF" blue="0000FF" outline="888888" />
              <Look name="box"> <Box paint="white" /> </Look>
            </Style>
            """, "Style.xml");
        Canvas.Fit(1334, 750);
    }

    public new void Dispose()
    {
        base.Dispose();
        StyleSheet.Current = null;
        Canvas.Fit(1334, 750);
        GC.SuppressFinalize(this);
    }

    /// <summary>Makes a layer that holds what the markup describes.</summary>
    protected static SceneObject Show(string markup, float depth = 0) =>
        new Template($"""<Box fill="0"><InterfaceLayer depth="{depth}" />{markup}</Box>""", "Test.xml").Instantiate();

    /// <summary>Moves the pointer to a place counted from the upper left corner.</summary>
    protected static void Move(float x, float y)
    {
        Input.Add(new(InputKind.PointerMoved, new(x, y)));
        Loop.Step();
    }

    protected static void Press(float x, float y)
    {
        Input.Add(new(InputKind.PointerDown, new(x, y), 1));
        Loop.Step();
    }

    protected static void Release(float x, float y)
    {
        Input.Add(new(InputKind.PointerUp, new(x, y), 1));
        Loop.Step();
    }

    protected static void Click(float x, float y)
    {
        Press(x, y);
        Release(x, y);
    }

    protected static void Type(InputKind kind, string text, int cursor = 0)
    {
        Input.Add(new(kind, Text: text, Cursor: cursor));
        Loop.Step();
    }

    protected static void Key(string key, KeyModifiers modifiers = KeyModifiers.None)
    {
        Input.Add(new(InputKind.KeyDown, Key: key, Modifiers: modifiers));
        Loop.Step();
    }
}
