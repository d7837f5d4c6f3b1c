using System.Diagnostics;
using DALU2;
using DALU2.Live;
using Engine;
using Tavit.SceneObjectExtensions;
using Vemlo;

namespace Gallery;

/// <summary>
/// The stage with an instructor in one clip: "bend --scene Training --who 6 --motion squat_2 --face a". "--look Evening" lights it otherwise,
/// "--spot on" throws his shadow, "--measure 30" tells what that many pictures cost, "--without SoftStage,Floor" what a part of them does.
/// </summary>
public sealed class Bend : StageExhibit
{
    public override string About => "The stage with one instructor in one motion, in any light.";

    public override async Task Build()
    {
        int who = int.Parse(Option("--who") ?? "15");
        var stage = await OpenStage(who, $"motions/{Option("--motion") ?? $"wave_{who}_1"}", Enum.Parse<LiveSceneType>(Option("--scene") ?? "Home"));
        foreach (var renderer in stage.CurrentCharacterAnimator!.Object.FindAll<SkinnedRenderer>())
            if (renderer.IndexOfShape(Option("--face") ?? "smile") is >= 0 and var shape) renderer.SetShape(shape, 1);
        if (Option("--spot") != null) stage.SwitchCharacterSpotLightShadow(true);
        if (Option("--look") is { } look) StageLooks.Instance.Show(Resources.Load<StageLook>($"Live/Looks/{look}")!);
        StageShow.Instance.Begin(new() { Tempo = 120 });
        EachFrame(static () => LiveTimelineManager.Instance.SceneTime = Time.Now % 60);
        foreach (string part in (Option("--without") ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries)) SwitchOff(part);
        if (Option("--measure") is { } frames) await Measure(int.Parse(frames));
    }

    /// <summary>All components of a kind, or objects by their name.</summary>
    static void SwitchOff(string name)
    {
        foreach (var place in Scene.All.SelectMany(scene => scene.Roots).SelectMany(root => root.AllTransforms()).ToArray())
        {
            if (place.Object.Name == name) place.Object.Active = false;
            foreach (var component in place.Object.Components)
                if (component.GetType().Name == name) component.Enabled = false;
        }
    }

    /// <summary>What a picture costs.</summary>
    static async Task Measure(int frames)
    {
        // The first ones prepare shaders.
        for (int i = 0; i < 5; i++) await Frames.Next();
        var before = GraphicsDevice.Counts;
        var work = Environment.CpuUsage.TotalTime;
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < frames; i++) await Frames.Next();
        var counts = GraphicsDevice.Counts - before;
        work = Environment.CpuUsage.TotalTime - work;
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds / frames:0} ms, {work.TotalMilliseconds / frames:0} ms of all cores, {counts.Passes / frames} passes, "
            + $"{counts.Draws / frames} draws, {counts.Triangles / frames} triangles");
    }
}
