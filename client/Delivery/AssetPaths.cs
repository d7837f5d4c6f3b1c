namespace DALU2;

public static class CharacterPath
{
    public static string Full1(long id) => $"character/full1/character_full1_{id}";
    public static string Square1(long id) => $"character/square1/character_square1_{id}";
    public static string SdSquare1(long id) => $"character/sd/square1/character_sd_square1_{id}";
    public static string SdLeftIdle(long id) => $"character/sd/left/sd_left_{id}_idle";
    public static string SdLeftGlad(long id) => $"character/sd/left/sd_left_{id}_glad";
    public static string SdRightIdle(long id) => $"character/sd/right/sd_right_{id}_idle";
    public static string SdRightGlad(long id) => $"character/sd/right/sd_right_{id}_glad";
}

public static class LiveSelectPath
{
    public static string Square1(long musicId) => $"live_select/square1/live_select_square1_{musicId}";
}

public static class LiveStagePath
{
    public static string Full1(long musicId) => $"resources/live_stage/full1/{musicId}";
}

public static class BackgroundPath
{
    public const string Random = "resources/background/square1/random";

    public static string Full1(long id, int timeTypeId) => $"resources/background/full1/{id}_{timeTypeId}";
    public static string Full1(string fileName) => $"resources/background/full1/{fileName}";
    public static string Square1(long id, int timeTypeId) => $"resources/background/square1/{id}_{timeTypeId}";
    public static string Square1(string fileName) => $"resources/background/square1/{fileName}";
    public static string Tutorial(string name) => $"resources/tutorial/background/background_full1_tutorial_{name}";
    public static string System(string fileName) => $"resources/system/{fileName.Replace("system_", "")}";
    public static string Campaign(string campaignName, string fileName) => $"resources/campaign/{campaignName}/{fileName}";
}
