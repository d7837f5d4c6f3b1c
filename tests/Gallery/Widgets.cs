namespace Gallery;

/// <summary>Everything that can be pressed, dragged, written in or filled.</summary>
public sealed class Widgets : Exhibit
{
    public override string About => "Everything that can be pressed, dragged, written in or filled.";

    public override Task Build()
    {
        string gauges = string.Concat(new[] { "blue", "coral", "yellow" }.Select((kind, i) =>
            $"<Image name='gauge' at='40,{330 + i * 34} 400x18' sprite='bar.{kind}' fillAmount='.5' />"));
        string parts = string.Concat(new[] { "arm", "leg", "abs", "spine", "trunk", "exercise", "stretch" }.Select((part, i) =>
            $"<Image at='{32 + i * 86},560 78x78' sprite='part.{part}' />"));
        var page = Show($"""
            <Window title="部品" at="24,50 660x660">
              <Text at="40,50 200x48" text="ハンズフリー" /> <Switch at="260,50 92x48" isOn="true" />
              <Text at="40,120 200x44" text="音量" /> <NumberSlider at="260,120 300x44" maximum="100" value="50" isWhole="true" />
              <Field at="40,200 560x92" limit="10" placeholder="名前（10文字まで）" />
              {gauges}
              <Image name="gauge" at="480,320 120x120" sprite="ring" fillAmount=".5" />
              <Image at="40,460 84x84" sprite="beat.lit" /> <Image at="140,460 84x84" sprite="beat.unlit" />
              <Step at="260,470 54x54" kind="unlocked" text="1" /> <Step at="330,462 70x70" kind="current" text="2" type="35" />
              <Step at="416,470 54x54" text="3" /> <Coins at="490,472 150x52" text="1,280" />
              {parts}
            </Window>
            <Image at="R610,24 586x702" sprite="sheet">
              <Image fill="20" sprite="clearArea"> <Clip /> <ScrollArea content="#rows" />
                <Box id="rows" at="0,0 546x0"> <RowList /> <Image at="0,0 546x58" sprite="listRow.odd"> <Text fill="18,0,18,0" /> </Image> </Box>
              </Image>
            </Image>
            """);
        page.Find<RowList>()!.Show(1000, static (row, item) => row.Find<Text>()!.Value = $"{item + 1}行目");
        var gaugesShown = page.FindAll<Image>().Where(i => i.Object.Name == "gauge").ToArray();
        page.Find<Slider>()!.Changed += value =>
        {
            foreach (var gauge in gaugesShown) gauge.FillAmount = value / 100;
        };
        return Task.CompletedTask;
    }
}
