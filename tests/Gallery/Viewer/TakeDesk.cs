using DaluFramework;
using Engine;
using R3;

namespace Gallery;

/// <summary>Records his face, shows the take again, and saves all that is new.</summary>
sealed class TakeDesk
{
    const string Markup = """
        <Box fill="0"> <InterfaceLayer />
          <Box fill="346,0,346,0">
            <Box at="M-217,B96 434x76"> <ShrinkToFit />
              <Button name="Record" at="0,0 150x76" kind="coral" text="● 録画" type="21" />
              <Button name="Replay" at="162,0 120x76" kind="white" icon="play" text="再生" type="20" />
              <Button name="Save" at="294,0 140x76" text="保存" type="24" />
            </Box>
          </Box>
          <FittingTape name="Message" active="false" at="M-300,24 600x48" kind="yellow" type="20" />
        </Box>
        """;

    readonly Text recordLabel, message;
    double shownUntil;

    public SceneObject Object { get; }

    public Action Record = static () => { }, Replay = static () => { }, Save = static () => { };

    public TakeDesk()
    {
        Object = new Template(Markup, "viewer").Instantiate();
        recordLabel = Press("Record", () => Record());
        Press("Replay", () => Replay());
        Press("Save", () => Save());
        message = Object.Transform.Find("Message")!.Object.FindAll<Text>(inactive: true)[0];
    }

    Text Press(string name, Action action)
    {
        var button = Object.Transform.Find($"Box/Box/{name}")!.Object;
        button.Get<ButtonView>()!.OnClickObservable.Subscribe(_ => action());
        return button.Find<Text>()!;
    }

    public void Update(bool isRecording)
    {
        string label = isRecording ? "■ 停止" : "● 録画";
        if (recordLabel.Value != label) recordLabel.Value = label;
        if (Time.Now > shownUntil) message.Transform.Parent!.Object.Active = false;
    }

    public void Tell(string text)
    {
        (message.Value, shownUntil) = (text, Time.Now + 4);
        message.Transform.Parent!.Object.Active = true;
    }
}
