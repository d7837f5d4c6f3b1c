/*
 * Loads the props of a motion and puts them on the stage while it is active. Prepare looks for
 * clips named after prop and motion and keeps them by motion; Show acts only when the motion
 * changes. It treats an unprepared motion as one without props, so Prepare has to be finished
 * before.
 */
using DALU2;
using Tavit.Props;

namespace Gallery;

/// <summary>What an instructor holds or lies on while he makes a motion.</summary>
sealed class ViewerProps(ViewerPerson person, string costume)
{
    sealed record Thing(Template? PropTemplate, AnimationClip[] Clips) : ILiveMotionPropModelData
    {
        public int CharacterIndex => 0;

        public string ParentBoneName => "";
    }

    /// <summary>
    /// An empty list means that the motion was looked up and needs nothing.
    /// </summary>
    readonly Dictionary<string, List<Thing>> known = [];
    string shown = "";

    public async Task Prepare(string motion)
    {
        if (known.ContainsKey(motion) || CharacterPropLocationDatabase.LoadDefaultDatabase() is not { } places) return;
        var things = new List<Thing>();
        foreach (string name in places.propEntries!.Select(entry => entry.PropName).Distinct())
        {
            // A thing lies there for both sides.
            string path = $"props/{name}/{motion.Replace("_l", "")}";
            // Missing parts leave no gap: with only _2 and _3 there, the first clip is part 2.
            string[] clips = [.. Enumerable.Range(1, 3).Select(part => $"{path}_{part}").Where(clip => AddressSystem.Locate(clip).Count > 0)];
            if (clips.Length == 0) continue;
            var template = GameAssets.Load<Template>(places.FindTemplateResourcePath(person.Info.Id, costume, name));
            things.Add(new(template, await Task.WhenAll(clips.Select(StageExhibit.Load<AnimationClip>))));
        }
        known[motion] = things;
    }

    /// <summary>Brings what belongs to a motion, and takes away what doesn't.</summary>
    public void Show(string motion)
    {
        if (motion == shown) return;
        // Has to be asked before the next line forgets the old motion.
        bool hadThings = known.GetValueOrDefault(shown) is { Count: > 0 };
        shown = motion;
        var things = known.GetValueOrDefault(motion) ?? [];
        if (things.Count == 0 && !hadThings) return;
        // An empty list gets here too, when the last motion had things that must go.
        StageExhibit.BeginShow([.. things]);
        foreach (var (i, thing) in things.Index())
        {
            // Views are fetched by their place in the list just handed over, so both must keep the
            // same order.
            if (LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(i)?.Animator is not { } animator) continue;
            var start = animator.Play(thing.Clips[0]);
            if (thing.Clips.Length > 1) start.Ended = () => animator.Play(thing.Clips[1]);
        }
    }
}
