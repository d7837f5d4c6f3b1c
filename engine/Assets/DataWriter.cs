/*
 * Appends values to one growing memory stream with no names or type marks, so a reader must ask
 * for the same types in the same order, as Mesh.Read does after Mesh.ToBytes.
 */
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>Writes little-endian numbers, texts and whole arrays for the binary assets.</summary>
public sealed class DataWriter
{
    readonly MemoryStream stream = new();

    /// <summary>
    /// Must match what Write(string) appends: "é" takes 4 + 2 = 6 bytes.
    /// </summary>
    public static int SizeOf(string text) => 4 + Encoding.UTF8.GetByteCount(text);

    public void Write(ReadOnlySpan<byte> bytes) => stream.Write(bytes);

    public void Write(byte value) => stream.WriteByte(value);

    public void Write(bool value) => stream.WriteByte(value ? (byte)1 : (byte)0);

    public void Write(int value) => WriteValue(value);

    public void Write(uint value) => WriteValue(value);

    public void Write(float value) => WriteValue(value);

    /// <summary>
    /// Copies the value as it lies in memory, so a struct's field order and padding become part of
    /// the format.
    /// </summary>
    public void WriteValue<T>(T value) where T : unmanaged => stream.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));

    public void Write(string text)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(text);
        Write(bytes.Length);
        Write(bytes);
    }

    public void WriteArray<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        // Counts elements, not bytes: two Vector3 give 2, then 24 bytes.
        Write(values.Length);
        Write(MemoryMarshal.AsBytes(values));
    }

    public byte[] ToArray() => stream.ToArray();
}
