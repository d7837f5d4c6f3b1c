using System.Xml.Linq;

namespace Engine;

/// <summary>Authored objects that can be made as often as needed.</summary>
public sealed class Template
{
    /// <summary>Templates within templates. More is one that contains itself.</summary>
    const int MostLevels = 50;
    [ThreadStatic] static int level;

    readonly XElement root;
    readonly IAssetSource assets;

    /// <param name="source">Where the markup's names of assets are looked up; normally the shipped resources.</param>
    public Template(string text, string file, IAssetSource? source = null) =>
        (root, File, assets) = (Markup.Parse(text, file), file, source ?? Resources.Source);

    /// <summary>Named in messages about mistakes.</summary>
    public string File { get; }

    /// <summary>Makes the objects and wakes them; they are created and enabled before the call returns.</summary>
    /// <exception cref="MarkupException">Something in the markup doesn't fit; nothing is left behind.</exception>
    public SceneObject Instantiate(Transform? parent = null)
    {
        var made = Build(parent);
        made.Awaken();
        return made;
    }

    /// <summary>Makes the objects without waking them and throws them away again, so that mistakes are found before anybody plays.</summary>
    /// <exception cref="MarkupException">Something in the markup doesn't fit.</exception>
    public void Inspect(Action<SceneObject> inspect)
    {
        var before = Scene.Active;
        var trial = Scene.Create(File);
        Scene.Active = trial;
        try
        {
            var reader = new MarkupReader(File, assets);
            foreach (var element in root.Name == "Scene" ? root.Elements() : [root]) reader.ReadObject(element, null);
            reader.Connect();
            foreach (var made in trial.Roots) inspect(made);
        }
        finally
        {
            foreach (var made in trial.Roots.ToArray()) made.DestroyNow();
            trial.Unload();
            Scene.Active = before;
        }
    }

    /// <summary>Makes the objects of a scene: the root element only holds them.</summary>
    internal void Fill(Scene scene)
    {
        var reader = new MarkupReader(File, assets);
        var before = Scene.Active;
        Scene.Active = scene;
        try
        {
            foreach (var element in root.Elements()) reader.ReadObject(element, null);
            reader.Connect();
        }
        catch
        {
            foreach (var made in scene.Roots.ToArray()) made.DestroyNow();
            scene.Unload();
            throw;
        }
        finally
        {
            if (Scene.All.Contains(before)) Scene.Active = before;
        }
        foreach (var made in scene.Roots.ToArray()) made.Awaken();
    }

    internal SceneObject Build(Transform? parent)
    {
        var reader = new MarkupReader(File, assets);
        var holder = parent == null ? null : parent.Object;
        int before = holder?.Transform.Children.Count ?? Scene.Active.Roots.Count;
        level++;
        try
        {
            if (level > MostLevels) throw new MarkupException(File, root, "This template contains itself.");
            var made = reader.ReadObject(root, parent);
            reader.Connect();
            return made;
        }
        catch
        {
            var half = holder != null ? holder.Transform.Children.ElementAtOrDefault(before)?.Object : Scene.Active.Roots.ElementAtOrDefault(before);
            half?.DestroyNow();
            throw;
        }
        finally
        {
            level--;
        }
    }
}
