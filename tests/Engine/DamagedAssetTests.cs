namespace Tests.Engine;

public sealed class DamagedAssetTests
{
    static readonly Dictionary<string, (byte[] Whole, Action<byte[]> Read)> Kinds = new()
    {
        ["pack"] = (Pack(), bytes => AssetPack.Read(bytes)),
        ["mesh"] = (new Mesh
        {
            Positions = new Vector3[9], Indices = [0, 1, 2], SubMeshes = [new(0, 3)], Bones = ["hip", "knee"], BindPoses = new Matrix4x4[2],
            BlendShapes = [new("smile", [1], [Vector3.One])],
        }.ToBytes(), bytes => Mesh.Read(bytes)),
        ["clip"] = (new AnimationClip
        {
            Poses = [new("hip", 30) { Rotations = new Quaternion[4] }], Values = [new("", "Image.alpha", new(new CurveKey(0, 1)))],
            Events = [new(1, "Step", "")],
        }.ToBytes(), bytes => AnimationClip.Read(bytes)),
    };

    /// <summary>The worst that a wrong bit can do is to claim that there are a thousand million of something.</summary>
    [Theory]
    [InlineData("pack")]
    [InlineData("mesh")]
    [InlineData("clip")]
    public void Whatever_is_wrong_in_a_file_it_is_refused_and_costs_no_memory(string kind)
    {
        var (whole, read) = Kinds[kind];
        read(whole);
        for (int at = 0; at < whole.Length - 4; at++)
        {
            foreach (int count in (int[])[int.MaxValue, 100_000_000, -1])
            {
                byte[] damaged = [.. whole];
                BitConverter.TryWriteBytes(damaged.AsSpan(at), count);
                long before = GC.GetAllocatedBytesForCurrentThread();
                var fault = Record.Exception(() => read(damaged));
                Assert.True(fault is null or InvalidDataException or EndOfStreamException, $"{count} at {at}: {fault}");
                Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1_000_000);
            }
        }
    }

    /// <summary>Nothing could catch what became of them: the stack would be full.</summary>
    [Fact]
    public void Objects_that_lie_within_each_other_without_end_are_refused()
    {
        string text = string.Concat(Enumerable.Repeat("<Object>", 40_000)) + string.Concat(Enumerable.Repeat("</Object>", 40_000));
        Assert.Contains("too deep", Assert.Throws<MarkupException>(() => new Template(text, "deep").Instantiate()).Message);
    }

    static byte[] Pack()
    {
        var pack = new AssetPack();
        for (int i = 0; i < 9; i++) pack.AddText($"folder/{i}", new string('a', i * 9));
        return pack.ToBytes();
    }
}
