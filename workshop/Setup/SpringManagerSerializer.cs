/*
 * Writes the spring manager's settings as rows of name and value, and sets them again from such
 * rows. Both ways go through the same list of authored members, chosen by type.
 */
namespace Tavit;

/// <summary>The spring manager's settings, one in each row: first numbers, yes and no, then directions, then the names of objects.</summary>
public static class SpringManagerSerializer
{
    /// <summary>
    /// The order of the groups is the order of the rows. A setting of another type is neither
    /// written nor read until it's listed here and has its own case in Read, which takes whatever
    /// remains for a Transform.
    /// </summary>
    static readonly Type[][] Kinds = [[typeof(int), typeof(float), typeof(bool)], [typeof(Vector3)], [typeof(Transform)]];

    static IEnumerable<AuthoredMember> Settings => Kinds.SelectMany(kind =>
        AuthoredMember.Of(typeof(SpringManager)).Where(member => kind.Contains(member.Type) && member.Name != nameof(Component.Enabled)));

    public static void Write(SpringManager manager, CSVBuilder csv)
    {
        csv.AppendSection("SpringManager");
        foreach (var setting in Settings)
        {
            object? value = setting.Get(manager);
            csv.Append(setting.Name).Append(setting.Type == typeof(Transform) ? (value as Transform).Alive()?.Name ?? "" : value!).AppendLine();
        }
    }

    /// <summary>Settings without a row get their usual values.</summary>
    public static void Apply(List<TextRecordParsing.Record> records, SpringManager manager)
    {
        var usual = new SpringManager();
        foreach (var setting in Settings)
        {
            // Rows are found by name, so their order doesn't matter; of two with one name the
            // first counts.
            var row = records.Find(record => record.GetString(0) == setting.Name);
            setting.Set(manager, row != null ? Read(row, setting.Type, manager.Object) : setting.Get(usual));
        }
    }

    static object? Read(TextRecordParsing.Record row, Type type, SceneObject root) =>
        type == typeof(int) ? row.GetInt(1)
        : type == typeof(float) ? row.GetFloat(1)
        : type == typeof(bool) ? row.GetBool(1)
        : type == typeof(Vector3) ? row.GetVector3(1)
        : root.AllTransforms().Find(place => place.Name == row.GetString(1));
}
