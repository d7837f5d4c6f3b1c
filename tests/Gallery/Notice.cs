namespace Gallery;

/// <summary>Says for some seconds what has been done.</summary>
sealed class Notice : Component
{
    const double Seconds = 4;

    Text message = null!;
    double shownUntil;

    /// <summary>At the top, in the middle.</summary>
    public static Notice Create() => new Template("""
        <Box fill="0"> <InterfaceLayer /> <Notice />
          <Image name="Message" active="false" at="M-310,20 620x84" sprite="sheet" takesPointer="false">
            <Text fill="24,10,24,14" fontSize="20" weight="900" paint="blue" fit="Lines" align="0.5,0.5" />
          </Image>
        </Box>
        """, "notice").Instantiate().Find<Notice>()!;

    SceneObject Sheet => Transform.Find("Message")!.Object;

    public void Tell(string text)
    {
        message ??= Sheet.FindAll<Text>(inactive: true)[0];
        (message.Value, shownUntil) = (text, Time.Now + Seconds);
        Sheet.Active = true;
    }

    /// <summary>Writes a file, and says whether that went well.</summary>
    /// <param name="effect">What comes of it.</param>
    public void Save(string file, string text, string effect) =>
        Tell(FileUtil.WriteAllText(file, text) ? $"Saved. {effect}" : "It can't be saved; the log says why.");

    protected override void OnUpdate()
    {
        if (Time.Now > shownUntil) Sheet.Active = false;
    }
}
