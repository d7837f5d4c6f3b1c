namespace Tests.Engine.Interface;

public sealed class TypesettingTests : InterfaceTest
{
    static Text Write(string text, float width, float height, TextFit fit, float size = 20)
    {
        var written = Show($"""<Text at="0,0 {width}x{height}" fontSize="{size}" fit="{fit}" lineHeight="1" />""").Find<Text>()!;
        written.Value = text;
        return written;
    }

    // Widths are counted in characters.
    [Theory]
    // A speech ends its lines with its phrases.
    [InlineData(15, "7日目、ラッキーセブン！くじは引いてないけど、もう当たり！", "7日目、ラッキーセブン！|くじは引いてないけど、|もう当たり！")]
    // A sentence may be short, and what is polite stays whole.
    [InlineData(15, "水、のんだ？　ぼくは今、のみました。以上、現場からでした。", "水、のんだ？|ぼくは今、のみました。|以上、現場からでした。")]
    [InlineData(15, "来ました、トレーニングの時間です！　スタートラインで会おう！", "来ました、|トレーニングの時間です！|スタートラインで会おう！")]
    // Dots between two sentences stay with the second.
    [InlineData(15, "あんたの好きそうなやつ。……勘だけど。", "あんたの好きそうなやつ。|……勘だけど。")]
    [InlineData(15, "背すじを、すっと長く。……きれいです。私も、まねします。", "背すじを、すっと長く。|……きれいです。|私も、まねします。")]
    // A short line is better than a word torn apart.
    [InlineData(15, "力もちの仕事はな、小さいものを、こわさないことだ。", "力もちの仕事はな、|小さいものを、|こわさないことだ。")]
    // No mark, small kana or long vowel begins a line, and no bracket ends one.
    [InlineData(5, "あいうえお。かきく", "あいうえ|お。かきく")]
    [InlineData(3, "スクワット", "スク|ワット")]
    [InlineData(5, "きょうの「うで」だ", "きょうの|「うで」だ")]
    // Words aren't torn apart where there is a better place.
    [InlineData(5, "今回もご利用を", "今回も|ご利用を")]
    // Words in Latin letters and numbers stay whole.
    [InlineData(7, "これはWarm-upです", "これは|Warm-upです")]
    // Only what can be broken nowhere else is.
    [InlineData(7, "今年こそ、勝つぞーーーーーーー！！！！", "今年こそ、|勝つぞーーーー|ーーー！！！！")]
    // Breaks that were written stay.
    [InlineData(10, "一行目\n\n三行目", "一行目||三行目")]
    public void Lines_end_where_a_typesetter_would_end_them(int width, string text, string expected) =>
        Assert.Equal(expected.Split('|'), Write(text, width * 20 + 1, 0, TextFit.Lines).Lines);

    [Fact]
    public void Too_long_a_label_shrinks_to_60_percent_and_then_breaks()
    {
        Assert.Equal(1, Write("トレーニング", 120, 30, TextFit.Line).Shrink);
        Assert.Equal(.75f, Write("トレーニング", 90, 30, TextFit.Line).Shrink, .01f);
        var long_ = Write("トレーニングカルテ", 90, 30, TextFit.Line);
        Assert.Equal(.6f, long_.Shrink, .01f);
        Assert.Equal(2, long_.Lines.Length);
    }

    [Fact]
    public void A_text_may_be_cut_anywhere_while_it_appears()
    {
        const string text = "やあ、<color=FF0000>赤い<size=30>𠮷野家</size></color>の<b😀";
        var written = Write("", 400, 40, TextFit.Line);
        string shown = "";
        for (int length = 0; length <= text.Length; length++)
        {
            written.Value = text[..length];
            string now = Assert.Single(written.Lines);
            Assert.StartsWith(shown, now);
            shown = now;
        }
        Assert.Equal("やあ、赤い𠮷野家の<b😀", shown);
    }

    [Fact]
    public void Lines_keep_their_places_while_the_text_appears()
    {
        var written = Write("くじは引いてないけど、もう当たり！", 240, 60, TextFit.Lines);
        string[] whole = written.Lines;
        int before = 0;
        for (written.VisibleLength = 0; written.VisibleLength < 17; written.VisibleLength++)
        {
            global::Engine.Interface.Refresh();
            int quads = global::Engine.Interface.Cost.Quads;
            Assert.Equal(written.VisibleLength, quads);
            Assert.True(quads >= before);
            before = quads;
            Assert.Equal(whole, written.Lines);
        }
    }

    [Fact]
    public void Signs_that_the_typeface_lacks_come_from_elsewhere()
    {
        foreach (string sign in (string[])["♪", "★", "→", "①", "％", "【", "＜", "Ａ", "～"])
        {
            var written = Write(sign, 100, 30, TextFit.Line);
            Assert.Equal(20, written.PreferredWidth + (sign == "【" ? 10 : 0), .5f);
            global::Engine.Interface.Refresh();
            Assert.Equal(1, global::Engine.Interface.Cost.Quads);
            written.Object.DestroyNow();
        }
    }
}
