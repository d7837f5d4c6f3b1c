using System.Runtime.InteropServices;

namespace DALU2;

/// <summary>Opens the maker's pages and letters. Their addresses are settings; what has none opens nothing.</summary>
public static class BrowserUtil
{
    public static string StoreURL { get; set; } = Setting("STORE");
    public static string OfficialAccountURL { get; set; } = Setting("ACCOUNT");
    public static string SupportURL { get; set; } = Setting("SUPPORT");
    public static string PrivacyPolicyUrl { get; set; } = Setting("PRIVACY");
    /// <summary>The companion game's page.</summary>
    public static string CompanionUrl { get; set; } = Setting("COMPANION");
    public static string SupportMail { get; set; } = Setting("MAIL");

    static string Setting(string name) => Environment.GetEnvironmentVariable($"VEMLO_{name}") ?? "";

    /// <returns>False when there is no address, or nothing to open it with.</returns>
    public static bool Open(string url) => url != "" && Desktop.Open(url);

    public static bool OpenStore() => Open(StoreURL);

    public static bool OpenOfficialAccount() => Open(OfficialAccountURL);

    public static bool OpenSupport() => Open(SupportURL);

    public static bool OpenMailer(string to, string subject, string body, string name) =>
        to != "" && Desktop.Open($"mailto:{to}?subject={EscapeURL(subject)}&body={EscapeURL(ReplaceTag(body, name))}");

    public static string EscapeURL(string text) => Uri.EscapeDataString(text);

    /// <summary>Fills in what helps to answer a question.</summary>
    public static string ReplaceTag(string text, string name) => text.Replace("{NAME}", name)
        .Replace("{DEVICE_MODEL}", RuntimeInformation.OSArchitecture.ToString()).Replace("{DEVICE_NAME}", "なし")
        .Replace("{OS}", RuntimeInformation.OSDescription).Replace("{VERSION}", AppMetaInfoUtil.GetBundleVersion());
}

public static class AppMetaInfoUtil
{
    /// <summary>The game's version, "1.0.0".</summary>
    public static string GetBundleVersion() => System.Reflection.Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "1.0.0";
}
