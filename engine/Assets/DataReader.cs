using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>Reads what <see cref="DataWriter"/> wrote. Lengths are checked, so a damaged file ends in an exception.</summary>
/// <exception cref="EndOfStreamException">The data ends too early.</exception>
public sealed class DataReader(ReadOnlyMemory<byte> data)
{
    int position;

    public ReadOnlySpan<byte> Bytes(int count)
    {
        if (count < 0 || count > data.Length - position) throw new EndOfStreamException("The data ends too early.");
        var bytes = data.Span.Slice(position, count);
        position += count;
        return bytes;
    }

    public T Value<T>() where T : unmanaged => MemoryMarshal.Read<T>(Bytes(Unsafe.SizeOf<T>()));

    public byte Byte() => Value<byte>();

    public bool Bool() => Byte() != 0;

    public int Int32() => Value<int>();

    public uint UInt32() => Value<uint>();

    public float Single() => Value<float>();

    public string String() => Encoding.UTF8.GetString(Bytes(Int32()));

    /// <summary>How many things follow. Each takes a byte at least, so a damaged count asks for no more memory than the file has bytes.</summary>
    public int Count()
    {
        int count = Int32();
        return count >= 0 && count <= data.Length - position ? count : throw new EndOfStreamException("The data ends too early.");
    }

    public T[] Array<T>() where T : unmanaged
    {
        int count = Int32(), size = Unsafe.SizeOf<T>();
        if (count < 0 || (long)count * size > data.Length - position) throw new EndOfStreamException("The data ends too early.");
        return MemoryMarshal.Cast<byte, T>(Bytes(count * size)).ToArray();
    }
}
