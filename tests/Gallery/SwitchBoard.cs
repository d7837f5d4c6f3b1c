using R3;

namespace Gallery;

/// <summary>An exhibit whose parts are switched on and off one by one, by buttons or keys. "--on 1,4" begins with some of them.</summary>
public abstract class SwitchBoard : StageExhibit
{
    const string Keys = "1234567890ZX";
    const int Width = 92, ButtonWidth = 84;

    readonly List<(string Name, Action<bool> Switch)> parts = [];
    readonly VisibilityController shown = new SceneObject("Things").Add<VisibilityController>();

    /// <summary>Joins things to a set that is shown together, and what else has to be switched with them.</summary>
    protected void Offer(string name, IEnumerable<Transform> things, Action<bool>? also = null)
    {
        shown.objectSets = [.. shown.objectSets, new() { name = name, objects = [.. things] }];
        parts.Add((name, isOn =>
        {
            shown.SetObjectSetVisible(name, isOn);
            also?.Invoke(isOn);
        }));
        parts[^1].Switch(false);
    }

    /// <summary>Runs after the animation while its part is switched on.</summary>
    protected static Action<bool> EachFrameOn(SceneObject man, Action update)
    {
        var stepper = man.Add<Stepper>();
        stepper.Update = update;
        return isOn => stepper.Enabled = isOn;
    }

    [Runs(Late = LateOrder.Performers)]
    sealed class Stepper : Component
    {
        public Action Update = static () => { };

        protected override void OnLateUpdate() => Update();
    }

    /// <param name="first">Keys of those that are on at the beginning.</param>
    protected void ShowSwitches(string first, params (string Text, Action Press)[] buttons)
    {
        int width = Width * parts.Count + ButtonWidth * buttons.Length + 16;
        string switches = string.Concat(parts.Select((part, i) => $"""
            <Image at="{8 + Width * i},8 {Width - 4}x48" sprite="listRow.odd"> <Toggle on="#on{i}" />
              <Image id="on{i}" fill="0" sprite="listRow.gold" active="false" takesPointer="false" />
              <Text fill="0" text="{Keys[i]} {part.Name}" fontSize="16" weight="900" align="0.5,0.5" />
            </Image>
            """));
        string others = string.Concat(buttons.Select((button, i) =>
            $"<Button name='Press' at='R{ButtonWidth * (buttons.Length - i) + 4},9 80x46' kind='slate' text='{button.Text}' type='18' />"));
        var bar = new Template($"""
            <Box fill="0"> <InterfaceLayer /> <Image at="M{-width / 2},B76 {width}x64" sprite="sheet"> {switches} {others} </Image> </Box>
            """, "switches").Instantiate();
        var toggles = bar.FindAll<Toggle>();
        foreach (var (toggle, part) in toggles.Zip(parts)) toggle.Changed += part.Switch;
        foreach (var (view, button) in bar.FindAll<ButtonView>().Zip(buttons)) view.OnClickObservable.Subscribe(_ => button.Press());
        foreach (string key in (Option("--on") ?? first).Split(',')) Press(key);
        EachKey(Press);

        void Press(string key)
        {
            int i = key.Length == 1 ? Keys.IndexOf(key, StringComparison.OrdinalIgnoreCase) : -1;
            if (i >= 0 && i < toggles.Count) toggles[i].IsOn ^= true;
        }
    }
}
