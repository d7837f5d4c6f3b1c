/*
 * Puts four buttons at the bottom of the screen and a text for the joints' places at the top. The
 * desk does no work of its own: each button calls one of the public actions, which the owner sets.
 * In return the owner calls Update each frame with the state of the recorder and the places to
 * show.
 */
using R3;

namespace Gallery;

/// <summary>Shows his joints, records his face, plays the take again, and saves all that is new.</summary>
sealed class TakeDesk
{
    const string Markup = """
        <Box fill="0"> <InterfaceLayer />
          <Box fill="346,0,346,0">
            <Text name="Places" active="false" at="12,24 260x90" fontSize="17" weight="700" lineHeight="1.5" fit="Lines" paint="white" align="0,0" />
            <Box at="M-260,B96 520x76"> <ShrinkToFit />
              <RoundButton name="Bones" at="0,0 72x72" icon="person" />
              <Button name="Record" at="86,0 150x76" kind="coral" text="● 録画" type="21" />
              <Button name="Replay" at="248,0 120x76" kind="white" icon="play" text="再生" type="20" />
              <Button name="Save" at="380,0 140x76" text="保存" type="24" />
            </Box>
          </Box>
        </Box>
        """;

    readonly Text recordLabel, places;

    public SceneObject Object { get; }

    public Action Record = static () => { }, Replay = static () => { }, Save = static () => { }, Bones = static () => { };

    public TakeDesk()
    {
        Object = new Template(Markup, "viewer").Instantiate();
        // The lambda looks up the field at each press. Passing Record itself would bind the empty
        // default, since the owner assigns its actions only after this constructor.
        recordLabel = Press("Record", () => Record()).Find<Text>()!;
        Press("Bones", () => Bones());
        Press("Replay", () => Replay());
        Press("Save", () => Save());
        places = Object.Transform.Find("Box/Places")!.Object.Get<Text>()!;
    }

    /// <summary>
    /// Returns the button so that the caller can reach its label.
    /// </summary>
    SceneObject Press(string name, Action action)
    {
        var button = Object.Transform.Find($"Box/Box/{name}")!.Object;
        button.Get<ButtonView>()!.OnClickObservable.Subscribe(_ => action());
        return button;
    }

    /// <param name="where">His joints' places; none while they aren't shown.</param>
    public void Update(bool isRecording, string? where)
    {
        places.Object.Active = where != null;
        if (where != null) places.Value = where;
        string label = isRecording ? "■ 停止" : "● 録画";
        // Update runs each frame, so the label is set only when recording starts or stops.
        if (recordLabel.Value != label) recordLabel.Value = label;
    }
}
