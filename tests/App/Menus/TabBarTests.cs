using Tests.Engine.Interface;
using Vemlo;

namespace Tests.App;

public sealed class TabBarTests : InterfaceTest
{
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void Tabs_may_share_a_page(int tab, bool isShown)
    {
        var tabs = Show("""
            <Box fill="0">
              <TabBar>
                <contents> <Content tabContainer="#list" /> <Content tabContainer="#list" /> <Content tabContainer="#other" /> </contents>
              </TabBar>
              <Box id="list" /> <Box id="other" />
            </Box>
            """).Find<TabBar>()!;
        tabs.Initialize(tab);
        Assert.Equal((isShown, !isShown), (tabs.Transform.Find("list")!.Object.Active, tabs.Transform.Find("other")!.Object.Active));
    }
}
