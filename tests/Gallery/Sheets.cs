using DALU2;
using R3;

namespace Gallery;

/// <summary>A sheet to push away, with a list in it that opens at one of its items; and the progress of a long change of screens.</summary>
public sealed class Sheets : Exhibit
{
    public override string About => "A sheet to push away, with a list in it.";

    public override Task Build()
    {
        var page = Show("""
            <Button name="open" kind="yellow" text="曲を選ぶ" at="24,24 300x84" />
            <Button name="load" kind="blue" text="ロード" at="24,124 300x84" />
            <Box name="sheet" fill="0">
              <HalfModal _content="#content" />
              <Image id="content" at="M-300,B560 600x700" sprite="sheet">
                <Image at="M-40,14 80x8" sprite="pill.off" takesPointer="false" />
                <Text at="30,30 540x60" text="曲を選ぶ" fontSize="32" weight="900" align="0.5,0.5" />
                <Image at="24,100 552x430" sprite="clearArea">
                  <Clip /> <ScrollArea content="#items" /> <ListScrollView />
                  <Box id="items" at="0,0 552x0"> <VerticalLayout spacing="6" fitsContent="true" /> </Box>
                </Image>
              </Image>
            </Box>
            """);
        var row = new Template("""<Image at="0,0 552x64" sprite="listRow.odd"> <Text fill="20,0,20,0" fontSize="26" weight="800" /> </Image>""", "row");
        var rows = Enumerable.Range(1, 30).Select(number =>
        {
            var item = row.Instantiate();
            item.Find<Text>()!.Value = $"{number}曲目";
            return item.Get<Image>()!;
        }).ToArray();
        page.Find<ListScrollView>()!.Initialize(rows, rows[11]);
        var sheet = page.Find<HalfModal>()!;
        sheet.OnSwipeObservable.Subscribe(_ => Close().Forget());
        Button("open").OnClickObservable.Subscribe(_ => sheet.Object.Active = true);
        Button("load").OnClickObservable.Subscribe(_ => Load().Forget());
        return Task.CompletedTask;

        async Task Close()
        {
            await ViewEffectFunction.DoSlideDownAsync(sheet.Transform.Find("content")!);
            sheet.Object.Active = false;
        }

        ButtonView Button(string name) => page.Transform.Find(name)!.Object.Get<ButtonView>()!;
    }

    internal static async Task Load()
    {
        using var view = await MusicGameLoadingTransitionView.LoadAsync(17, new ShippedPictures());
        view.SetDescription("紙ロケット", 0);
        view.SetDescription("ステージ", 1);
        await view.ShowAsync();
        for (float share = 0; share < 1; share += Time.Delta / 2)
        {
            view.OnProgressUpdate(share, 0);
            view.OnProgressUpdate(share * share, 1);
            await Frames.Next();
        }
        await view.HideAsync();
    }
}

/// <summary>The same progress, alone.</summary>
public sealed class Progress : Exhibit
{
    public override string About => "The progress of a long change of screens.";

    public override Task Build()
    {
        Sheets.Load().Forget();
        return Task.CompletedTask;
    }
}
