namespace Vemlo;

/// <summary>Paths of small pictures that ship with the game.</summary>
public static class UIResourcesPath
{
    public static string CharacterSdLeftIdle(long id) => $"Character/sd/left/sd_left_{id}_idle";
    public static string CharacterSdLeftGlad(long id) => $"Character/sd/left/sd_left_{id}_glad";
    public static string CharacterSdLeftGuts(long id) => $"Character/sd/left/sd_left_{id}_guts";
    public static string Award(long id) => $"award/award_{id}";
}
