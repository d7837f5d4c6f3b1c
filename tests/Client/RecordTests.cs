using System.Text;
using DALU2;
using Engine;
using MessagePack;
using Tests.Engine;
using Xunit;

namespace Tests.Client;

public sealed class RecordTests : DeviceTest
{
    [Fact]
    public void Records_are_maps_in_the_order_of_their_members()
    {
        byte[] bytes = MessagePackSerializer.Serialize(new AuthToken { Id = "t", UserId = 300 });
        string expected = "86 A2'id' A1't' A7'user_id' CD012C A9'client_id' C0 AA'expired_at' C0 AA'created_at' C0 AA'updated_at' C0";
        Assert.Equal(expected, Spell(bytes));
        Assert.Equal(("t", 300, null), MessagePackSerializer.Deserialize<AuthToken>(bytes) is var back ? (back.Id, back.UserId, back.ClientId) : default);
    }

    [Fact]
    public void What_a_message_lacks_stays_empty_and_what_is_unknown_is_passed_over()
    {
        byte[] bytes = MessagePackSerializer.Serialize(new Dictionary<string, object?>
        {
            ["game_status_id"] = -2, ["Level"] = 9, ["news"] = new object[] { 1, "a" }, ["bp_updated_at"] = "2024-05-01T04:00:00", ["wp_updated_at"] = "soon",
        });
        var user = MessagePackSerializer.Deserialize<User>(bytes);
        Assert.Equal((UserGameStatus.TutorialUserSetting, 0, null), (user.GameStatus, user.Level, user.Snapshot));
        Assert.Equal((new DateTime(2024, 5, 1, 4, 0, 0), DateTime.MinValue), (user.BpUpdatedAt, user.WpUpdatedAt));
    }

    [Fact]
    public void Settings_travel_with_the_player()
    {
        var config = new DALU2.SystemConfig { IsNoticeOthers = true, TextSpeedPage = DALU2.SystemConfig.TextSpeedType.Max };
        (config.VoiceVolume.Value, config.VoiceVolume.IsMute) = (12, true);
        var other = new DALU2.SystemConfig();
        other.Initialize(config.CopyUserGameSetting());
        Assert.Equal((12, true, false, true), (other.VoiceVolume.Value, other.VoiceVolume.IsMute, other.BgmVolume.IsMute, other.IsNoticeOthers));
        Assert.Equal(config.TextSpeedPage, other.TextSpeedPage);
    }

    /// <summary>Texts as letters, everything else as bytes.</summary>
    static string Spell(byte[] bytes)
    {
        var spelled = new StringBuilder();
        for (int i = 0; i < bytes.Length; i++)
        {
            bool isText = bytes[i] is > 0xA0 and < 0xC0;
            int length = isText ? bytes[i] & 31 : bytes[i] == 0xCD ? 2 : 0;
            spelled.Append(' ').Append(bytes[i].ToString("X2"));
            if (isText) spelled.Append('\'').Append(Encoding.UTF8.GetString(bytes, i + 1, length)).Append('\'');
            else spelled.Append(Convert.ToHexString(bytes, i + 1, length));
            i += length;
        }
        return spelled.ToString()[1..];
    }
}
