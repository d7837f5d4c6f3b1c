using Engine;

namespace Vemlo;

public static class Program
{
    public static int Main()
    {
        try
        {
            using var window = new Window("Vemlo", 1334, 750);
            Game.Run(window, () => { });
            return 0;
        }
        catch (PlatformNotSupportedException e)
        {
            Console.Error.WriteLine($"Vemlo can't open its window: {e.Message}");
            return 1;
        }
    }
}
