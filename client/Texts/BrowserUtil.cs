using System.Runtime.InteropServices;

namespace DALU2;

/// <summary>Opens the maker's pages and letters. Their addresses are settings; what has none opens nothing.</summary>
public static class BrowserUtil
{
    public static string StoreURL { get; set; } = Setting("STORE");
    public static string OfficialAccountURL { get; set; } = Setting("ACCOUNT");
    public static string PrivacyPolicyUrl { get; set; } = Setting("PRIVACY");
    /// <summary>The companion game's page.</summary>
    public static string CompanionUrl { get; set; } = Setting("COMPANION");
    public static string SupportMail { get; set; } = Setting("MAIL");
    public static string SupportURL { get; set; } = Setting("SUPPORT");

    // Pages of the support site.
    public static string HelpURL { get; set; } = Setting("HELP");
    public static string QuestionURL { get; set; } = Setting("HELP_QUESTIONS");
    public static string BeforeContactURL { get; set; } = Setting("HELP_BEFORE_CONTACT");
    public static string CurrentBugURL { get; set; } = Setting("HELP_CURRENT_BUGS");
    public static string ImportantSubjectsURL { get; set; } = Setting("HELP_NOTES");
    public static string MusicGameContinueHelpURL { get; set; } = Setting("HELP_CONTINUE");
    public static string IdolStatusHelpURL { get; set; } = Setting("HELP_STATUS");
    public static string CharacterFirstBirthdayHelpURL { get; set; } = Setting("HELP_BIRTHDAY");

    static string Setting(string name) => Environment.GetEnvironmentVariable($"VEMLO_{name}") ?? "";

    /// <returns>False when there is no address, or nothing to open it with.</returns>
    public static bool Open(string url) => url != "" && Desktop.Open(url);

    public static bool OpenStore() => Open(StoreURL);

    public static bool OpenOfficialAccount() => Open(OfficialAccountURL);

    /// <summary>News are told there.</summary>
    public static bool OpenNews() => OpenOfficialAccount();

    public static bool OpenSupport() => Open(SupportURL);

    public static bool OpenHelp() => Open(HelpURL);

    public static bool OpenQuestion() => Open(QuestionURL);

    public static bool OpenBeforeContact() => Open(BeforeContactURL);

    public static bool OpenCurrentBug() => Open(CurrentBugURL);

    public static bool OpenImportantSubjects() => Open(ImportantSubjectsURL);

    public static bool OpenMusicGameContinueHelp() => Open(MusicGameContinueHelpURL);

    public static bool OpenIdolStatusHelp() => Open(IdolStatusHelpURL);

    public static bool OpenCharacterFirstBirthdayHelp() => Open(CharacterFirstBirthdayHelpURL);

    /// <summary>Shows where a desktop keeps its pictures.</summary>
    public static bool OpenPhoto() => Desktop.ShowFolder(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures));

    public static bool OpenMailer(string to, string subject, string body, string name) =>
        to != "" && Desktop.Open($"mailto:{to}?subject={EscapeURL(subject)}&body={EscapeURL(ReplaceTag(body, name))}");

    public static string EscapeURL(string text) => Uri.EscapeDataString(text);

    /// <summary>Fills in what helps to answer a question.</summary>
    public static string ReplaceTag(string text, string name) => text.Replace("{NAME}", name)
        .Replace("{DEVICE_MODEL}", GetDeviceModel()).Replace("{DEVICE_NAME}", GetDeviceName())
        .Replace("{OS}", GetOS()).Replace("{VERSION}", AppMetaInfoUtil.GetBundleVersion());

    /// <summary>As its maker calls the machine; where nothing tells that, the kind of its processor.</summary>
    public static string GetDeviceModel()
    {
        const string Linux = "/sys/class/dmi/id/product_name", Windows = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\BIOS";
        string? model = OperatingSystem.IsWindows() ? Microsoft.Win32.Registry.GetValue(Windows, "SystemProductName", null) as string
            : File.Exists(Linux) ? File.ReadAllText(Linux).Trim() : null;
        return string.IsNullOrEmpty(model) ? RuntimeInformation.OSArchitecture.ToString() : model;
    }

    /// <summary>The name that players give their machines stays with them.</summary>
    public static string GetDeviceName() => "なし";

    public static string GetOS() => RuntimeInformation.OSDescription;
}

public static class AppMetaInfoUtil
{
    /// <summary>The game's version, "1.0.0".</summary>
    public static string GetBundleVersion() => System.Reflection.Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "1.0.0";
}
