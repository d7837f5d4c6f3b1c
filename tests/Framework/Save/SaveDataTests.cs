using System.Text;
using System.Text.Json.Serialization;

namespace Tests.Framework.Save;

public sealed class SaveDataTests : DeviceTest
{
    readonly string key = SaveKey.Text;

    public SaveDataTests() => Diary.Reload();

    public override void Dispose()
    {
        SaveKey.Text = key;
        Diary.Reload();
        base.Dispose();
    }

    /// <summary>Encrypted by another program. The second text fills its last block.</summary>
    [Theory]
    [InlineData("Nn/pbs6d0DBW0TvDWbPO0g==", 1, "new")]
    [InlineData("uRpmCZLICSstLWjAhd7fkEOmYagy+/oEh5wVWkJV37A=", 7, "x123")]
    public void Records_of_another_program_are_read(string data, int version, string name)
    {
        SaveKey.Text = "0123456789abcdef0123456789abcdef";
        Preferences.Set("SaveData_Key_V", "ABCDEFGHIJKLMNOP");
        Preferences.Set("GameData_Key_D", data);
        Assert.Equal((version, name), (Diary.Instance.Version, Diary.Instance.Name));
    }

    [Fact]
    public void A_saved_record_comes_back_whole()
    {
        Assert.Equal("new", Diary.Instance.Name);
        Assert.False(Preferences.Has("SaveData_Key_V"));

        var diary = Diary.Instance;
        diary.Name = new('あ', 30_000);
        diary.Days.Add(new() { Mood = Mood.Tired, Place = new(.25f, float.NaN) });
        diary.Save();
        string first = Preferences.Get("GameData_Key_D", "");
        diary.Save();
        Assert.NotEqual(first, Preferences.Get("GameData_Key_D", ""));

        Preferences.Reload();
        Diary.Reload();
        Assert.NotSame(diary, Diary.Instance);
        Assert.Equal(diary.Name, Diary.Instance.Name);
        Assert.Equal((Mood.Tired, .25f, 2), (Diary.Instance.Days[0].Mood, Diary.Instance.Days[0].Place.X, Diary.Instance.Days[0].Readings));
    }

    [Fact]
    public void The_record_is_text_in_the_order_of_its_fields()
    {
        var diary = new Diary { Days = { new() { Mood = Mood.Tired, Place = new(.5f, -1) } }, Name = "さ\"ゆ" };
        const string Expected =
            """
            {"_version":7,"_days":[{"_mood":2,"Place":{"x":0.5,"y":-1},"_count":1}],
            "_best":{"_mood":0,"Place":{"x":0,"y":0},"_count":1},"_ids":[],"_name":"さ\"ゆ"}
            """;
        Assert.Equal(Expected.Replace("\n", ""), Encoding.UTF8.GetString(RecordJson.Write(diary)));
    }

    [Theory]
    [InlineData("GameData_Key_D", "no base 64!")]
    [InlineData("GameData_Key_D", "AAAAAAAAAAAAAAAAAAAAAA==")]
    [InlineData("SaveData_Key_V", "short")]
    [InlineData("SaveData_Key_V", "0123456789ABCDEF")]
    public void A_record_that_cannot_be_read_is_never_replaced(string preference, string damage)
    {
        Diary.Instance.Save();
        Preferences.Set(preference, damage);
        Diary.Reload();
        for (int i = 0; i < 2; i++) Assert.Throws<InvalidDataException>(() => Diary.Instance);
        Assert.Equal(damage, Preferences.Get(preference, ""));
    }

    public enum Mood
    {
        Fresh = 0,
        Tired = 2,
    }

    public sealed class Diary : SaveData<Diary>
    {
        [Saved] readonly int _version = 7;
        [Saved] readonly List<Day> _days = [];
        [Saved] readonly Day? _best;
        [Saved] readonly long[]? _ids;

        public int Version => _version;

        [field: Saved] public string Name { get; set; } = "new";

        public List<Day> Days => _days;

        public bool IsWhole => _best != null && _ids != null;
    }

    public sealed class Day : IJsonOnSerializing, IJsonOnDeserialized
    {
        [Saved] Mood _mood;
        [Saved] public Vector2 Place;
        [Saved] int _count;

        public Mood Mood { get => _mood; set => _mood = value; }

        public int Readings => _count;

        void IJsonOnSerializing.OnSerializing() => _count = 1;

        void IJsonOnDeserialized.OnDeserialized() => _count++;
    }
}
