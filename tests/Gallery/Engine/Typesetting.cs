/*
 * Sets out samples of text on one page, for judging line breaks, sizes, outlines, inline styles
 * and narrow labels by eye. Build composes the repeated samples first and then shows everything as
 * a single piece of markup.
 */
namespace Gallery;

public sealed class Typesetting : EngineExhibit
{
    public override string About => "Lines end where a typesetter would end them; words may have outlines, shadows, colours and sizes.";

    public override Task Build()
    {
        const string speech = "7日目、ラッキーセブン！くじは引いてないけど、もう当たり！";
        // One sentence at one size in three widths, so only the breaks differ. Each sheet is 40
        // wider than its text, which leaves a margin of 20 on both sides.
        string columns = string.Concat(new[] { (40, 500), (600, 340), (1000, 230) }.Select(column => $"""
            <Image at="{column.Item1},40 {column.Item2 + 40}x240" sprite="sheet">
              <Text at="20,20 {column.Item2}x200" text="{speech}" fontSize="29" weight="700" lineHeight="1.5" fit="Lines" align="0,0" />
            </Image>
            """));
        // The step to the right grows with the size, so that larger samples get more room: size 16
        // stands at 54, 22 at 116 and 58 at 464.
        string sizes = string.Concat(new[] { 16, 22, 30, 42, 58 }.Select((size, i) =>
            $"""<Text at="{40 + size * 9 - 130 + i * 8},360 400x80" text="腹筋{size}" fontSize="{size}" paint="white" align="0,1" />"""));
        Show($"""
            {columns} {sizes}
            <Text at="760,360 530x90" text="ゴール！" fontSize="84" weight="900" lean="9" paint="yellow" outline="8" outlinePaint="ink" align="0.5,0.5" />
            <Image at="40,480 600x170" sprite="sheet">
              <Text at="24,16 552x60" text="あと&lt;color=coral>&lt;size=48>3&lt;/size>回&lt;/color>、&lt;weight=900>いける&lt;/weight>よ" fontSize="30" weight="700" />
              <Text at="24,90 552x60" text="♪ ★ → ① ％ 【Warm-up】 𠮷野" fontSize="30" weight="700" />
            </Image>
            <Tape kind="coral" text="トレーニング" at="680,490 260x60" /> <Tape kind="blue" text="トレーニング" at="960,490 150x60" />
            <Tape kind="yellow" text="トレーニングカルテ" at="1130,490 150x60" />
            <Text at="680,570 600x60" text="A label that is too long for its place shrinks, then breaks." fontSize="20" paint="white" />
            """);
        return Task.CompletedTask;
    }
}
