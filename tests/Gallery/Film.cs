namespace Gallery;

/// <summary>Lets an exhibit take its pictures, however slow the machine is.</summary>
static class Film
{
    public static void Shoot(Window window, Exhibit exhibit, string file)
    {
        Game.Open(window);
        Loop.Begin();
        var drawing = Loop.Steps.Single(step => step.Name == "pictures");
        Loop.Steps.Remove(drawing);
        Loop.Wait(exhibit.Open());
        // What has just been built lives once before its first picture.
        Loop.Step();
        // Without speakers sound keeps step with the frames.
        Sound.Detach();
        exhibit.Shoot(drawing, file);
    }
}
