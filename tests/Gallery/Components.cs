namespace Gallery;

/// <summary>The parts that screens are put together from.</summary>
public sealed class Components : Exhibit
{
    public override string About => "The parts that screens are put together from.";

    public override Task Build()
    {
        string[] kinds = ["yellow", "slate", "white", "ice", "blue", "coral", "mint"];
        string buttons = string.Concat(kinds.Select((kind, i) =>
            $"<Button kind='{kind}' text='スタート' at='{24 + i % 4 * 250},{24 + i / 4 * 110} 234x84'></Button>"));
        Show($"""
            {buttons}
            <Image sprite="bib" at="24,270 420x180">
              <Tape text="ニロ" at="22,-28 180x56" />
              <Text text="7日目、ラッキーセブン！\nくじは引いてないけど、もう当たり！" fontSize="26" weight="700" at="30,40 360x120" fit="Lines" />
            </Image>
            <RoundButton kind="white" icon="home" at="480,270 72x72"></RoundButton>
            <RoundButton kind="blue" icon="play" at="570,270 72x72"></RoundButton>
            <RoundButton kind="yellow" icon="next" at="660,270 72x72"></RoundButton>
            <Image sprite="ring" fillAmount=".66" at="480,370 120x120" />
            <Image sprite="bar.coral" fillAmount=".5" at="620,400 300x18" />
            <Image sprite="bend" at="R456,B270 456x270" />
            """);
        return Task.CompletedTask;
    }
}
