/*
 * Leads from a list of buttons to any other exhibit and back. Enter replaces the list with the
 * chosen exhibit and adds a WayBack, which waits for the back key, clears every scene and builds a
 * new list.
 */
using R3;

namespace Gallery;

/// <summary>A button for everything that can be seen; Escape leads back here.</summary>
public sealed class Entrance : Exhibit
{
    public override string About => "A button for everything else.";

    public override Task Build()
    {
        var others = All.Where(e => e is not Entrance).ToArray();
        string buttons = string.Concat(
            others.Select(
                e => $"<Button kind='{(e is EngineExhibit ? "ice" : "white")}' type='22' text='{e.Name}' at='0,0 230x64'></Button>"));
        var page = Show($"<Box fill='40'> <GridLayout spacing='16,16' /> {buttons} </Box>");
        var views = page.FindAll<ButtonView>();
        for (int i = 0; i < others.Length; i++)
        {
            // A copy for each round: the handler runs after the loop, when i has its last value.
            var exhibit = others[i];
            views[i].OnClickObservable.Subscribe(_ => Enter(page, exhibit));
        }
        return Task.CompletedTask;
    }

    static void Enter(SceneObject page, Exhibit exhibit)
    {
        page.Destroy();
        exhibit.Open().Forget();
        new SceneObject("way back").Add<WayBack>();
    }

    sealed class WayBack : Component
    {
        protected override void OnUpdate()
        {
            if (!Input.WasBackPressed) return;
            // Copied first, because unloading changes the list that is being walked.
            foreach (var scene in Scene.All.ToArray()) scene.Unload();
            new Entrance().Build().Forget();
        }
    }
}
