using R3;

namespace Gallery;

/// <summary>One page of the <see cref="ActingDesk"/>.</summary>
abstract class ViewerPage(SceneObject page)
{
    public SceneObject Object => page;

    /// <summary>The camera comes near for it.</summary>
    public virtual bool IsAboutFace => false;

    protected RowList List { get; } = page.Find<RowList>(inactive: true)!;

    /// <summary>Another instructor has come on the stage, or he has other clothes on.</summary>
    public abstract void Show(ViewerPerson person, ViewerActor actor);

    /// <summary>Once a frame.</summary>
    public virtual void Update() { }

    protected void Press(string button, Action action) => page.Transform.Find(button)!.Object.Get<ButtonView>()!.OnClickObservable.Subscribe(_ => action());

    /// <summary>Lists things of which one is always chosen.</summary>
    protected void Choose(string[] names, Func<string> current, Action<string> choose, Func<string, string> label) => List.Show(names.Length, (row, i) =>
    {
        var button = row.Get<ActionButton>()!;
        button.Show(label(names[i]), names[i] == current());
        button.OnPress = () =>
        {
            choose(names[i]);
            List.Refill();
        };
    });
}
