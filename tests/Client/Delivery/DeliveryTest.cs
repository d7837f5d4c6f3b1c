using Content;
using Content.Delivery;
using DALU2;

namespace Tests.Client;

/// <summary>A content host with what the builder wrote, and a game that has fetched nothing of it yet.</summary>
public abstract class DeliveryTest : WorldTest, IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo-delivery").FullName;
    readonly TimeSpan patience = Web.Patience;

    protected DeliveryTest()
    {
        Server = new(Path.Combine(folder, "content", "host"));
        DataFolder.MoveTo(Path.Combine(folder, "data"));
        Preferences.Reload();
        FileDownloader.Initialize();
        Oxel.Oxel.BundleCache = new(BundleFolder);
        Loop.Wait(OxelManager.InitOxel(Server.Address, ignoreCrc: false));
        OxelManager.ClearCatalogs();
    }

    protected ContentServer Server { get; }

    protected string BundleFolder => Path.Combine(folder, "data", "Bundles");

    public new void Dispose()
    {
        Web.Patience = patience;
        OxelManager.ClearCatalogs();
        Server.Dispose();
        base.Dispose();
        Preferences.Reload();
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Lets the builder write bundles; each asset is a text of the given length.</summary>
    /// <returns>The catalog's version.</returns>
    protected string Publish(params (string Bundle, string Asset, int Length)[] assets)
    {
        Product[] products = [.. assets.GroupBy(a => a.Bundle).Select(bundle =>
        {
            var pack = new AssetPack();
            foreach (var (_, asset, length) in bundle) pack.AddText(asset, new string('a', length));
            return new Product(new Job(bundle.Key, [], _ => { }) { Destination = Destination.Bundle }, "", pack);
        })];
        new ContentFolder(Path.Combine(folder, "content")).Write(products);
        string catalog = Directory.EnumerateFiles(Path.Combine(Server.Folder, "catalogs")).Single();
        return catalog[(catalog.LastIndexOf('.') + 1)..];
    }

    protected static Task LoadCatalog(string version) => OxelManager.LoadCatalogs([new() { Name = "main", CatalogVersion = version }]);

    protected static string Load(string address)
    {
        using var handle = AddressSystem.Load<string>(address);
        Loop.Wait(handle.WaitAsync());
        return handle.Error == null ? handle.Result! : throw handle.Error;
    }
}
