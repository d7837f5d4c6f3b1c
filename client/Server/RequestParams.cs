using System.Buffers.Text;
using System.Globalization;
using MessagePack;

namespace DALU2;

/// <summary>The parameters of one request, as texts wherever they are texts.</summary>
public abstract class RequestParams : IRequestParameter
{
    public abstract void Set(string key, string value);

    public abstract void Set(string key, byte[] value);

    public void Set(string key, int value) => Set(key, (long)value);

    public void Set(string key, long value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string key, bool value) => Set(key, value ? "true" : "false");

    public void SetPack<T>(string key, T value) => Set(key, MessagePackSerializer.Serialize(value));
}

/// <summary>Parameters behind the path. One that is set again keeps its place.</summary>
public sealed class UrlParams : RequestParams
{
    readonly OrderedDictionary<string, string> all = [];

    public override void Set(string key, string value) => all[key] = value;

    public override void Set(string key, byte[] value) => all[key] = Base64Url.EncodeToString(value);

    public override string ToString() => string.Join('&', all.Select(p => $"{Uri.EscapeDataString(p.Key)}={Uri.EscapeDataString(p.Value)}"));
}

/// <summary>Parameters in the body: a plain form, or one of several parts as soon as there are bytes in it.</summary>
public sealed class FormParams : RequestParams
{
    readonly List<(string Key, string? Text, byte[]? Bytes)> all = [];

    public override void Set(string key, string value) => all.Add((key, value, null));

    public override void Set(string key, byte[] value) => all.Add((key, null, value));

    public HttpContent ToContent()
    {
        if (all.All(p => p.Bytes == null)) return new FormUrlEncodedContent(all.Select(p => KeyValuePair.Create(p.Key, p.Text!)));
        var parts = new MultipartFormDataContent();
        foreach (var (key, text, bytes) in all) parts.Add(bytes == null ? new StringContent(text!) : new ByteArrayContent(bytes), key);
        return parts;
    }
}
