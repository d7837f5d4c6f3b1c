using System.Diagnostics;
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>
/// What a picture costs as it is, and without each of the named parts. They take turns, a few frames each, so that whatever else the machine
/// does hits all of them alike.
/// </summary>
static class FrameTimes
{
    const int Settling = 3, Measured = 8;

    sealed record Variant(string Name, Action<bool> Switch)
    {
        public List<(double Time, double Work)> Frames { get; } = [];

        public double Rank(Func<(double Time, double Work), double> value, double share) => Frames.Select(value).Order().ElementAt((int)(Frames.Count * share));
    }

    /// <param name="parts">Kinds of components, or names of objects.</param>
    public static async Task Measure(int rounds, string[] parts)
    {
        Variant[] variants = [new("as it is", _ => { }), .. parts.Select(part => new Variant($"without {part}", Find(part)))];
        // The first pictures prepare shaders.
        for (int i = 0; i < 30; i++) await Frames.Next();
        var counts = GraphicsDevice.Counts;
        await Frames.Next();
        counts = GraphicsDevice.Counts - counts;
        for (int round = 0; round < rounds; round++)
            foreach (var variant in variants)
            {
                variant.Switch(false);
                for (int i = 0; i < Settling; i++) await Frames.Next();
                for (int i = 0; i < Measured; i++) variant.Frames.Add(await Next());
                variant.Switch(true);
            }
        Console.WriteLine($"{counts.Passes} passes, {counts.Draws} draws, {counts.Triangles} triangles; {rounds * Measured} frames each");
        Console.WriteLine($"{"milliseconds",-32}{"median",8}{"9 of 10",9}{"work of all cores",19}");
        foreach (var variant in variants)
            Console.WriteLine(
                $"{variant.Name,-32}{variant.Rank(f => f.Time, .5),8:0.0}{variant.Rank(f => f.Time, .9),9:0.0}{variant.Rank(f => f.Work, .5),19:0}");
    }

    /// <summary>Every pass with the milliseconds of processor time that it takes in a frame, the dearest first.</summary>
    public static async Task ListPasses()
    {
        const int frames = 40;
        DrawMeter.IsOn = true;
        for (int i = 0; i < frames; i++) await Frames.Next();
        DrawMeter.IsOn = false;
        foreach (var (what, (calls, work)) in DrawMeter.Costs.OrderByDescending(cost => cost.Value.Work))
            Console.WriteLine($"{work.TotalMilliseconds / frames,6:0.0}{(double)calls / frames,6:0.0} calls  {what}");
    }

    static async Task<(double Time, double Work)> Next()
    {
        var work = Environment.CpuUsage.TotalTime;
        long start = Stopwatch.GetTimestamp();
        await Frames.Next();
        return (Stopwatch.GetElapsedTime(start).TotalMilliseconds, (Environment.CpuUsage.TotalTime - work).TotalMilliseconds);
    }

    static Action<bool> Find(string name)
    {
        var objects = Scene.All.SelectMany(scene => scene.Roots).SelectMany(root => root.AllTransforms()).Select(place => place.Object).ToArray();
        SceneObject[] named = [.. objects.Where(o => o.Name == name && o.Active)];
        Component[] kinds = [.. objects.SelectMany(o => o.Components).Where(c => c.GetType().Name == name && c.Enabled)];
        if (named.Length + kinds.Length == 0) throw new ArgumentException($"Nothing here is called \"{name}\".");
        return isOn =>
        {
            foreach (var thing in named) thing.Active = isOn;
            foreach (var kind in kinds) kind.Enabled = isOn;
        };
    }
}
