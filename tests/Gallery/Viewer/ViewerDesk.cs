namespace Gallery;

/// <summary>Sheets, fields and lists as the viewer's desks have them, 292 wide.</summary>
static class ViewerDesk
{
    public const float Width = 292;

    /// <summary>What costumes and faces are called. Authors of motions need their names in the content.</summary>
    public static readonly ILocalizer Words = Exhibit.Option("--names") == "content" ? new NullLocalizer() : LocalizationMap.ParseFromText("""
        default = いつもの
        away = アウェイ
        show = ステージ
        idle = ふつう
        smile = ほほえみ
        glad = にっこり
        surprise = びっくり
        effort = がんばり
        guts = ガッツ
        moved = 感動
        troubled = こまり顔
        wink = ウインク
        wry = 片まゆ
        """, '=');

    /// <summary>What the field says reaches the listeners of its <see cref="SearchUI"/>.</summary>
    public static string Search(string id, float top, string hint) => $"""
        <Image id="{id}" at="12,{top} {Width}x54" sprite="field">
          <SearchUI _field="#{id}Text" _clearButton="#{id}Clear" />
          <Box fill="18,6,50,6"> <Clip /> <TextField id="{id}Text" fill="0" placeholder="{hint}" fontSize="19" weight="700" /> </Box>
          <Image id="{id}Clear" at="R44,11 32x32" sprite="icon.close" paint="ink2" />
        </Image>
        """;

    /// <summary>A list of rows that can be pressed, each with an <see cref="ActionButton"/>.</summary>
    public static string List(string id, float top, float height, string row) => $"""
        <Image at="12,{top} {Width}x{height}" sprite="clearArea"> <Clip /> <ScrollArea content="#{id}" />
          <Box id="{id}" at="0,0 {Width}x0"> <RowList spacing="4,4" /> {row} </Box>
        </Image>
        """;

    /// <param name="texts">What stands on it; one of them has the name "Label".</param>
    public static string Row(string id, float width, float height, string texts, string more = "") => $"""
        <Image at="0,0 {width}x{height}" sprite="listRow.odd">
          <ActionButton _label="#{id}Label" _selected="#{id}Chosen" {more} />
          <Image id="{id}Chosen" fill="0" sprite="listRow.gold" takesPointer="false" /> {texts}
        </Image>
        """;

    public static string Label(string id, string place, float size, string more = "") =>
        $"<Text id='{id}Label' {place} fontSize='{size}' weight='900' {more} />";

    public static string Chip(string id, float width, float height, string more = "") =>
        Row(id, width, height, Label(id, "fill='8,0,8,0'", 18, "align='0.5,0.5'"), more);
}
