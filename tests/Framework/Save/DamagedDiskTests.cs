using Tests.Engine;
using Xunit;

namespace Tests.Framework.Save;

/// <summary>All that the player has done lies in one file, and disks fail.</summary>
public sealed class DamagedDiskTests : DeviceTest
{
    string FilePath => Path.Combine(Folder, "preferences.json");

    public DamagedDiskTests()
    {
        Tally.Reload();
        (Tally.Instance.Number, Tally.Instance.Text) = (5, "Five days");
        // Twice, as every record was saved long before a disk fails.
        for (int i = 0; i < 2; i++) Tally.Instance.Save();
    }

    public override void Dispose()
    {
        Preferences.Found = null;
        Tally.Reload();
        base.Dispose();
    }

    [Fact]
    public void Wherever_a_bit_is_wrong_the_record_is_there()
    {
        byte[] whole = File.ReadAllBytes(FilePath);
        for (int i = 0; i < whole.Length; i += 11)
        {
            byte[] damaged = [.. whole];
            damaged[i] ^= (byte)(1 << i % 7);
            File.WriteAllBytes(FilePath, damaged);
            Restart();
            Assert.True(Tally.Instance is { Number: 5, Text: "Five days" }, $"Byte {i}: {Tally.Instance.Number}, \"{Tally.Instance.Text}\"");
        }
    }

    [Fact]
    public void A_record_that_is_lost_is_kept_for_whoever_can_mend_it()
    {
        File.Delete(SafeFile.Before(FilePath));
        string damaged = File.ReadAllText(FilePath).Replace("SaveData_Key_V", "SaveData_Key_W");
        File.WriteAllText(FilePath, damaged);
        Restart();
        Assert.Throws<InvalidDataException>(() => Tally.Instance);
        Assert.Equal((false, damaged), (Preferences.Found!.IsMended, File.ReadAllText(Preferences.Found.Aside)));

        string aside = Tally.SetAside();
        Tally.Instance.Number = 1;
        Tally.Instance.Save();
        Restart();
        Assert.Equal((1, damaged), (Tally.Instance.Number, File.ReadAllText(aside)));
    }

    [Fact]
    public void A_full_disk_stops_nobody_and_gets_the_record_later()
    {
        Directory.CreateDirectory(FilePath + ".new");
        Tally.Instance.Number = 6;
        Tally.Instance.Save();
        Assert.True(Preferences.IsRefused);
        Directory.Delete(FilePath + ".new");
        Preferences.Flush();
        Restart();
        Assert.Equal((6, false), (Tally.Instance.Number, Preferences.IsRefused));
    }

    static void Restart()
    {
        Preferences.Reload();
        Tally.Reload();
    }
}
