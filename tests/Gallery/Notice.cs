using Engine;
using Tavit;

namespace Gallery;

/// <summary>Says for some seconds what has been done.</summary>
sealed class Notice : Component
{
    const double Seconds = 4;

    Text message = null!;
    double shownUntil;

    /// <summary>At the top, in the middle.</summary>
    public static Notice Create() => new Template("""
        <Box fill="0"> <InterfaceLayer /> <FittingTape name="Message" active="false" at="M-300,24 600x48" kind="yellow" type="20" /> <Notice /> </Box>
        """, "notice").Instantiate().Find<Notice>()!;

    SceneObject Tape => Transform.Find("Message")!.Object;

    public void Tell(string text)
    {
        message ??= Tape.FindAll<Text>(inactive: true)[0];
        (message.Value, shownUntil) = (text, Time.Now + Seconds);
        Tape.Active = true;
    }

    /// <summary>Writes a file, and says whether that went well.</summary>
    /// <param name="effect">What comes of it.</param>
    public void Save(string file, string text, string effect) =>
        Tell(FileUtil.WriteAllText(file, text) ? $"Saved. {effect}" : "It can't be saved; the log says why.");

    protected override void OnUpdate()
    {
        if (Time.Now > shownUntil) Tape.Active = false;
    }
}
