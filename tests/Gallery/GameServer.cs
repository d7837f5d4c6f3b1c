/*
 * Shows a window where a server address is typed, sends a title request and writes out the reply.
 * Build fills the field from the stored setting and asks once; a click on the button asks again.
 * The request carries no address itself, so the setting that Ask saves beforehand is the link
 * between field and request.
 */
using DALU2;
using R3;

namespace Gallery;

/// <summary>The address of a game server, and what it answers. "VEMLO_SERVER_KEYS" lists the keys that it may have.</summary>
public sealed class GameServer : Exhibit
{
    public override string About => "The address of a game server, and what it answers.";

    public override Task Build()
    {
        var setting = HostNameSetting.Load();
        var page = Show($"""
            <Window title="Game server" at="M-450,90 900x560">
              <Field at="36,50 640x84" type="28" placeholder="https://" />
              <Button at="692,50 170x84" kind="blue" text="Ask" type="28" />
              <Text name="answer" at="36,160 828x360" fontSize="24" lineHeight="1.5" fit="Lines" align="0,0" />
            </Window>
            """);
        var field = page.Find<TextField>()!;
        field.SetSilently(setting.GetCurrentAddress() ?? "");
        var answer = page.FindAll<Text>().First(text => text.Object.Name == "answer");
        page.Find<ButtonView>()!.OnClickObservable.Subscribe(_ => Ask().Forget());
        // The caller of Build waits for this first answer, while requests from the button run on
        // their own.
        return Ask();

        async Task Ask()
        {
            (setting.usingSettingIndex, setting.remoteAddresses[0]) = (HostNameSetting.readOnlyAddresses.Length, field.Value);
            setting.Save();
            answer.Value = "...";
            var title = await new ServerCommunicator().Communicate(new TitleRequest(), disableErrorHandling: true);
            // A reply without catalogs gives an empty list here, and status, message and time
            // still appear.
            answer.Value = $"{title.AppStatusCode}\n{title.AppMessage}\n{GlobalDataManager.Instance.CurrentTime:s}\n"
                + string.Join('\n', title.AssetCatalogs?.Select(catalog => $"{catalog.Name}: {catalog.CatalogVersion}") ?? []);
        }
    }
}
