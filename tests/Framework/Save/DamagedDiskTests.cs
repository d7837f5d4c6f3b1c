namespace Tests.Framework.Save;

/// <summary>All that the player has done lies in one file, and disks fail.</summary>
public sealed class DamagedDiskTests : DeviceTest
{
    readonly List<Preferences.Damage> found = [];

    string FilePath => Path.Combine(Folder, "preferences.json");

    public DamagedDiskTests()
    {
        Tally.Reload();
        (Tally.Instance.Number, Tally.Instance.Text) = (5, "Five days");
        // Twice, as every record was saved long before a disk fails.
        for (int i = 0; i < 2; i++) Tally.Instance.Save();
        Preferences.Mended += found.Add;
    }

    public override void Dispose()
    {
        Preferences.Mended -= found.Add;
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
        Loop.Step();
        var damage = Assert.Single(found);
        Assert.Equal((false, damaged), (damage.IsMended, File.ReadAllText(damage.Aside!)));

        string aside = Tally.SetAside();
        Tally.Instance.Number = 1;
        Tally.Instance.Save();
        Restart();
        Assert.Equal((1, damaged), (Tally.Instance.Number, File.ReadAllText(aside)));
    }

    /// <summary>So it can be after an exchange of files that was interrupted, and where other programs take files away.</summary>
    [Fact]
    public void When_only_the_file_before_is_left_the_player_goes_on_with_it()
    {
        File.Delete(FilePath);
        Restart();
        Assert.Equal(5, Tally.Instance.Number);
        Loop.Step();
        Assert.Equal(new(null, IsMended: true), Assert.Single(found));
        // These would write over the last copy of what he did.
        for (Tally.Instance.Number = 6; Tally.Instance.Number < 9; Tally.Instance.Number++) Tally.Instance.Save();
        Restart();
        Assert.Equal((8, "Five days"), (Tally.Instance.Number, Tally.Instance.Text));
    }

    [Fact]
    public void A_full_disk_stops_nobody_and_gets_the_record_later()
    {
        int refusals = 0;
        void Count() => refusals++;
        Preferences.Refused += Count;
        for (int time = 1; time <= 2; time++)
        {
            Directory.CreateDirectory(FilePath + ".new");
            for (int i = 0; i < 3; i++)
            {
                Tally.Instance.Number++;
                Tally.Instance.Save();
                Loop.Step();
            }
            // Told once, and again when it happens anew.
            Assert.Equal((true, time), (Preferences.IsRefused, refusals));
            Directory.Delete(FilePath + ".new");
            Preferences.Flush();
            Assert.False(Preferences.IsRefused);
            Loop.Step();
        }
        Preferences.Refused -= Count;
        Restart();
        Assert.Equal(11, Tally.Instance.Number);
    }

    /// <summary>Many desktops write what programs say into a file in the player's home.</summary>
    [Fact]
    public void Neither_does_one_that_also_holds_the_desktops_log()
    {
        Directory.CreateDirectory(FilePath + ".new");
        var errors = Console.Error;
        using var full = new FileStream("/dev/full", FileMode.Open, FileAccess.Write, FileShare.ReadWrite, bufferSize: 0);
        Console.SetError(new StreamWriter(full) { AutoFlush = true });
        try
        {
            Tally.Instance.Number = 6;
            Tally.Instance.Save();
        }
        finally
        {
            Console.SetError(errors);
        }
        Directory.Delete(FilePath + ".new");
        Preferences.Flush();
        Restart();
        Assert.Equal(6, Tally.Instance.Number);
    }

    static void Restart()
    {
        Preferences.Reload();
        Tally.Reload();
    }
}
