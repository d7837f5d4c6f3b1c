using System.Globalization;
using Engine;

namespace Gallery;

/// <summary>Pictures of chosen moments. Every frame of the game is lived through at its full rate, but only these are drawn.</summary>
static class Film
{
    public static void Shoot(Window window, Exhibit exhibit, string file)
    {
        Game.Open(window);
        Loop.Begin();
        var drawing = Loop.Steps.Single(step => step.Name == "pictures");
        Loop.Steps.Remove(drawing);
        Loop.Wait(exhibit.Open());
        // Without speakers sound keeps step with the frames.
        Sound.Detach();
        if (exhibit is Review review)
        {
            review.Shoot(drawing, file);
            return;
        }
        int number = 0;
        foreach (string time in (Exhibit.Option("--at") ?? "0").Split(','))
        {
            while (exhibit.Seconds < double.Parse(time, CultureInfo.InvariantCulture)) Loop.Step();
            drawing.Run();
            drawing.Run();
            File.WriteAllBytes($"{file}.{number++:000}.png", Screen.Capture().ToPng());
        }
    }
}
