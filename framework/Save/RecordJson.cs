using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace DaluFramework;

/// <summary>
/// Records as JSON: their <see cref="SavedAttribute">saved</see> fields, private ones too, under their own names in the order of their
/// declaration. The field behind a property "Name" is called "_name". Enumerations are numbers.
/// </summary>
/// <remarks>
/// An absent text or list is written empty and an absent record with nothing set, so that after reading all of them exist. A member that
/// the text lacks keeps what the constructor gave it. Records that prepare themselves for writing or after reading implement
/// <see cref="IJsonOnSerializing"/> and <see cref="IJsonOnDeserialized"/>.
/// </remarks>
public static class RecordJson
{
    static readonly JsonSerializerOptions Options = new()
    {
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { TakeSavedFields } },
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Converters = { new VectorConverter() },
    };

    public static byte[] Write<T>(T record) => JsonSerializer.SerializeToUtf8Bytes(record, Options);

    /// <exception cref="JsonException">This is no such record.</exception>
    public static T Read<T>(ReadOnlySpan<byte> text) where T : class =>
        JsonSerializer.Deserialize<T>(text, Options) ?? throw new JsonException("There is no record.");

    internal static FieldInfo[] SavedFields(Type record) =>
        [.. record.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(f => f.IsDefined(typeof(SavedAttribute))).OrderBy(f => f.MetadataToken)];

    static void TakeSavedFields(JsonTypeInfo type)
    {
        var fields = SavedFields(type.Type);
        if (fields.Length == 0) return;
        type.CreateObject = () => Activator.CreateInstance(type.Type, nonPublic: true)!;
        type.Properties.Clear();
        foreach (var field in fields)
        {
            var member = type.CreateJsonPropertyInfo(field.FieldType, NameOf(field));
            member.Get = record => field.GetValue(record) ?? Nothing(field.FieldType);
            member.Set = (record, value) =>
            {
                if (value != null) field.SetValue(record, value);
            };
            type.Properties.Add(member);
        }
    }

    static string NameOf(FieldInfo field)
    {
        string name = field.Name;
        return name[0] == '<' ? $"_{char.ToLowerInvariant(name[1])}{name[2..name.IndexOf('>')]}" : name;
    }

    static object Nothing(Type type) =>
        type == typeof(string) ? ""
        : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0)
        : type.IsAssignableTo(typeof(IEnumerable)) ? Activator.CreateInstance(type)!
        : RuntimeHelpers.GetUninitializedObject(type);

    sealed class VectorConverter : JsonConverter<Vector2>
    {
        public override void Write(Utf8JsonWriter writer, Vector2 value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(writer, new Point(value.X, value.Y), options);

        public override Vector2 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            JsonSerializer.Deserialize<Point>(ref reader, options) is var point ? new(point.X, point.Y) : default;

        readonly record struct Point([property: JsonPropertyName("x")] float X, [property: JsonPropertyName("y")] float Y);
    }
}
