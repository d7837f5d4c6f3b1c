/*
 * Provide takes the first bundle among the dependencies of a location and looks up the asset by
 * its internal id and the requested type. Load chooses between all assets under the id and a
 * single one; a missing bundle or an exception completes the handle as failed.
 */
using System.Collections;

namespace Oxel;

/// <summary>
/// Takes assets out of the bundle that their location depends on. "name[part]" names one of several under a name; asking for an array or
/// a list gives them all.
/// </summary>
public sealed class BundledAssetProvider : ResourceProvider
{
    public override void Provide(ProvideHandle handle)
    {
        string id = handle.Location.InternalId;
        if (handle.Dependencies.OfType<IBundleResource>().FirstOrDefault()?.GetAssetBundle() is not { } bundle)
        {
            handle.Complete(null, isSuccessful: false, new InvalidOperationException($"Unable to load dependent bundle from location {id}"));
            return;
        }
        try
        {
            object? result = Load(bundle, id, handle.Type);
            // An asset that isn't found fails without an exception.
            handle.Complete(result, result != null, null);
        }
        catch (Exception e)
        {
            handle.Complete(null, isSuccessful: false, e);
        }
    }

    static object? Load(Bundle bundle, string id, Type type)
    {
        if (type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IList<>))
        {
            var item = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            var found = bundle.LoadAll(id, item);
            // The array has the exact item type, because the List<> made from it accepts only a
            // sequence of that type.
            var array = Array.CreateInstance(item, found.Count);
            for (int i = 0; i < found.Count; i++) array.SetValue(found[i], i);
            return type.IsArray ? array : Activator.CreateInstance(typeof(List<>).MakeGenericType(item), (IEnumerable)array);
        }
        int open = id.LastIndexOf('['), close = id.LastIndexOf(']');
        // "atlas[icon]" is looked up as "atlas/icon". Without a bracket, or with its last "[" at
        // the very start, the id is used whole; a "[" with no "]" after it is an error.
        if (open < 1) return Own(id);
        if (close < open) throw new FormatException($"Invalid index format in internal id {id}");
        return Own($"{id[..open]}/{id[(open + 1)..close]}");

        object? Own(string name) => bundle.Find(name, type);
    }
}
