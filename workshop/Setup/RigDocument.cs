namespace Tavit;

/// <summary>
/// Part of a rig as a text of its own, which names bones instead of holding them: any character with bones of the same names can take it over.
/// </summary>
public abstract class RigDocument
{
    readonly (string Identifier, int Version) expected;

    /// <summary>Any text could pass for a document that says nothing, so these have no usual values.</summary>
    [Authored] public string identifier = "";
    [Authored] public int version;

    protected RigDocument(string identifier, int version) => expected = (identifier, version);

    public bool VerifyHeader()
    {
        if (identifier != expected.Identifier) Log.Error($"identifierが無効です: {identifier}\n（正しくは{expected.Identifier}）");
        else if (version != expected.Version) Log.Error($"versionが無効です: {version}\n（正しくは{expected.Version}）");
        else return true;
        return false;
    }

    /// <param name="root">The character whose bones it refers to.</param>
    public string ToText(SceneObject root)
    {
        (identifier, version) = expected;
        return Markup.Write(this, bone => root.FindChildByName(bone.Name)?.Object == bone ? bone.Name : bone.Transform.GetPath(root.Transform));
    }

    /// <returns>Null for a text that is no such document; the log says why. Bones that this character lacks are left out.</returns>
    public static T? FromText<T>(string text, SceneObject root) where T : RigDocument
    {
        try
        {
            var document = Markup.Read<T>(text, typeof(T).Name, Find);
            return document.VerifyHeader() ? document : null;
        }
        catch (MarkupException e)
        {
            Log.Error(e.Message);
            return null;
        }

        // Names that stand there several times are written as paths.
        SceneObject? Find(string name) => (name.Contains('/') ? root.Transform.Find(name) : root.FindChildByName(name))?.Object;
    }
}
