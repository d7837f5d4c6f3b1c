namespace Tavit;

/// <summary>A character's driven keys as a document.</summary>
public sealed class DrivenKeySerializer() : RigDocument(IdentifierToken, SupportedVersion)
{
    public const string IdentifierToken = "HM_DrivenKeys";
    public const int SupportedVersion = 2;

    [Authored] public DrivenKey[] drivenKeys = [];

    /// <returns>Null when he has no keys with both bones.</returns>
    public static DrivenKeySerializer? CreateFromController(DrivenKeyController? controller) =>
        controller?.drivenKeys?.Where(key => key.driver.Alive() != null && key.driven.Alive() != null).ToArray() is { Length: > 0 } keys
            ? new() { drivenKeys = keys } : null;

    /// <summary>Keys whose bones the character has, and that have a curve.</summary>
    List<DrivenKey> BuildKeys() => [.. drivenKeys.Where(key =>
    {
        bool hasCurve = key.animationCurve is { Keys.Length: > 0 };
        if (!hasCurve) Log.Error("カーブにキーがありません");
        return hasCurve && key.driver.Alive() != null && key.driven.Alive() != null;
    })];

    /// <summary>For a character who may have had none.</summary>
    public DrivenKeyController? BuildController(SceneObject rootObject)
    {
        var controller = rootObject.GetOrAdd<DrivenKeyController>();
        if (!RebuildController(controller)) return null;
        rootObject.Get<CharaAnimator>()?.CacheComponents();
        return controller;
    }

    /// <summary>Takes the place of the character's keys.</summary>
    /// <returns>False when there is none that he can use: then nothing changes.</returns>
    public bool RebuildController(DrivenKeyController controller)
    {
        if (BuildKeys() is not { Count: > 0 } keys) return false;
        controller.drivenKeys = [.. keys];
        controller.InitializeKeys();
        return true;
    }
}
