/*
 * Pins down how the game's records are stored as MessagePack and what they and their helpers work
 * out from the stored values. The table Records pairs objects with their expected bytes; its
 * theory serialises each object, has Spell make the bytes readable, and checks that a round trip
 * gives the same bytes again. Other tests read hand-made messages with missing, unknown or
 * unreadable parts, or check times, settings and voice paths. Those that replace the wall clock or
 * fill the character table, both shared with other tests, reset them in a finally block.
 */
using System.Text;
using DALU2;
using MessagePack;

namespace Tests.Client;

public sealed class RecordTests : DeviceTest
{
    [Fact]
    public void Moments_of_a_performance_follow_its_tempo_and_metre()
    {
        // At 480 ticks a beat and 120 beats a minute, a second holds 960 ticks, so tick 1920 is at
        // 2 s. From there the tempo is 60, a second holds 480 ticks, and tick 2400 is at 3 s.
        var song = new LiveSceneInformation
        {
            TimeResolution = 480, InitialBpm = 120, VarsetteTimeStartTime = 960, VarsetteTimeEndTime = 1920, VarsetteTimeSuccessEndTime = 2400,
            BpmChanges = [new() { Time = 1920, Value = 60 }], MetreChanges = [new() { MeasureNumber = 2, MeasureLength = 1440 }],
        };
        Assert.Equal((1, 2, 3), (song.VarsetteTimeStartSeconds, song.VarsetteTimeEndSeconds, song.VarsetteTimeSuccessEndSeconds));
        // Time before the start runs at the first tempo, so -0.5 s is tick -480. Measures count
        // from 0 and last 1920 ticks until measure 2, which begins at 3840 with 1440 ticks; tick
        // 4560 is 720 into it, hence 2.5.
        Assert.Equal((2400, -480, 2.5f), (MusicTimeUtil.FromRealTime(song, 3), MusicTimeUtil.FromRealTime(song, -.5f), MusicTimeUtil.GetMeasure(song, 4560)));
        Assert.Equal((1, 960), (MusicTimeUtil.ToRealTimeSpan(480, 120, 960), MusicTimeUtil.FromRealTimeSpan(480, 120, 1)));
    }

    /// <summary>
    /// Names and order of the keys are part of the stored form. A first byte 8x opens a map of x
    /// pairs, DE one with a two-byte count (DE001C is 28), and C0 is null. Integers take their
    /// shortest form: 4 is 04, 180 is CCB4, 300 is CD012C, -2 is FE.
    /// </summary>
    public static TheoryData<object, string> Records => new()
    {
        {
            new AuthToken { Id = "t", UserId = 300 },
            "86 'id' 't' 'user_id' CD012C 'client_id' C0 'expired_at' C0 'created_at' C0 'updated_at' C0"
        },
        { new AuthTokenResponse { AppStatusCode = AppStatusCode.Maintenance }, "81 'auth_token' C0" },
        { new UserShowResponse { UserName = "Mia", UserLevel = 4 }, "82 'user_name' 'Mia' 'user_level' 04" },
        {
            new Character { Id = 1L << 32, EnglishFirstNameUpperCase = "REN", Height = 180, IntroductionVoiceIds = [7, -2], MiniCharacterEnabled = true },
            "DE001C 'id' CF0000000100000000 'name' C0 'first_name' C0 'last_name' C0 'kana_name' C0 'english_name' C0 " +
            "'english_short_name' C0 'english_caps_name' C0 'order_num' 00 'personal_color_code' C0 'catch_phrase' C0 'cv' C0 " +
            "'height' CCB4 'weight' 00 'blood_type_name' C0 'birthday' C0 'hobby' C0 'ability' C0 'description' C0 " +
            "'english_first_name_upper_case' 'REN' 'english_last_name_upper_case' C0 'introduction_voice_ids' 92 07 FE " +
            "'family' C0 'began_at' C0 'ended_at' C0 'mini_character_enabled' C3 'created_at' C0 'updated_at' C0"
        },
        {
            new IdolUnit { Id = 3, LeaderCharacterId = 300, AgencyId = 5 },
            "8E 'id' 03 'name' C0 'kana_name' C0 'catch_phrase' C0 'leader_character_id' CD012C 'sub_leader_character_id' 00 " +
            "'description' C0 'order_num' 00 'short_description' C0 'agency_id' 05 'began_at' C0 'ended_at' C0 'created_at' C0 " +
            "'updated_at' C0"
        },
        {
            new UnitToCharacter { UnitId = 3, CharacterId = 300, OrderNumInUnitAsList = -1 },
            "87 'id' 00 'unit_id' 03 'character_id' CD012C 'order_num_in_unit' 00 'order_num_in_unit_as_list' FF 'created_at' C0 " +
            "'updated_at' C0"
        },
        {
            new LiveSceneInformation
            {
                // InitialBpm is a double, stored as CB and eight bytes, but the Value of a change
                // is a float, CA and four. Changing either type changes the stored bytes.
                InitialBpm = 120, BpmChanges = [new() { Time = 1920, Value = 60 }],
                LiveFullMovies = [new() { AssetCode = "a", AspectRatio = 1.5f }],
            },
            "DE0016 'id' 00 'live_scene_asset_address' C0 'performer_character_ids' C0 'original_character_ids' C0 " +
            "'live_motion_prop_scheme' C0 'live_scene_offset' 00 'live_start_frame' 00 'chart_offset' CB0000000000000000 'live_end_frame' 00 " +
            "'song_end_frame' 00 'spp_start_frame' 00 'spp_end_frame' 00 'created_at' C0 'time_resolution' 00 'initial_bpm' CB405E000000000000 " +
            "'varsette_time_start_time' 00 'varsette_time_end_time' 00 'varsette_time_success_end_time' 00 " +
            "'bpm_changes' 91 82 'time' CD0780 'value' CA42700000 'metre_changes' C0 'updated_at' C0 'live_full_movies' 91 86 'asset_code' 'a' " +
            "'start_frame' 00 'duration' 00 'clip_in' 00 'framerate' 00 'aspect_ratio' CA3FC00000"
        },
        { new LiveVoiceEffect { SoundName = "s", Context = LiveSoundEffectContextType.Spp },
            "84 'start_frame' 00 'sound_name' 's' 'cue_name' C0 'context' 02" },
        { new LiveSettingNoteDesignType { Id = 3 }, "83 'id' 03 'name' C0 'began_at' C0" },
        { new RemoteAudioAsset { CueSheetName = "songs/1", UseSwb = true }, "82 'cue_sheet_name' 'songs/1' 'use_swb' C3" },
        { new RawAssetCatalog { Catalog = new() { ["a.scb"] = new() { Version = "v", Size = 300 } } }, "91 81 'a.scb' 92 'v' CD012C" },
    };

    [Theory, MemberData(nameof(Records))]
    public void Records_are_stored_in_the_agreed_form(object record, string expected)
    {
        // The parameter is declared as object, so the runtime type is passed to select the
        // record's own format.
        byte[] bytes = MessagePackSerializer.Serialize(record.GetType(), record);
        Assert.Equal(expected, Spell(bytes));
        object? back = MessagePackSerializer.Deserialize(record.GetType(), bytes);
        Assert.Equal(bytes, MessagePackSerializer.Serialize(record.GetType(), back));
    }

    [Fact]
    public void What_a_message_lacks_stays_empty_and_what_is_unknown_is_passed_over()
    {
        // Keys match by exact case, so "Level" leaves user.Level at 0. The array under "news" must
        // be skipped as a whole, or the dates behind it would be read from the wrong place.
        byte[] bytes = MessagePackSerializer.Serialize(new Dictionary<string, object?>
        {
            ["game_status_id"] = -2, ["Level"] = 9, ["news"] = new object[] { 1, "a" }, ["bp_updated_at"] = "2024-05-01T04:00:00", ["wp_updated_at"] = "soon",
        });
        var user = MessagePackSerializer.Deserialize<User>(bytes);
        Assert.Equal((UserGameStatus.TutorialUserSetting, 0, null), (user.GameStatus, user.Level, user.Snapshot));
        // Dates travel as text, and one that can't be parsed becomes DateTime.MinValue instead of
        // failing the whole message.
        Assert.Equal((new DateTime(2024, 5, 1, 4, 0, 0), DateTime.MinValue), (user.BpUpdatedAt, user.WpUpdatedAt));
    }

    [Fact]
    public void A_performance_tells_its_times_and_who_takes_part()
    {
        var scene = new LiveSceneInformation { ChartOffset = 90, LiveStartFrame = 30 };
        // Both values count frames, 60 to the second: 90 / 60 = 1.5 and 30 / 60 = 0.5. Without
        // original characters the count falls back to 5, otherwise it is the length of their list.
        Assert.Equal((1.5f, .5f, 5), (scene.ChartOffsetSeconds, scene.LiveStartTimeSeconds, scene.AllPerformersCount));
        scene.OriginalCharacterIds = [4, 5, 6];
        Assert.Equal(3, scene.AllPerformersCount);
        var response = MessagePackSerializer.Deserialize<MusicGamePrepareResponse>((byte[])[0x80]);
        Assert.Null(response.Spp);
        Assert.Equal([false, false, true],
            new Spp[]
            {
                new(), new() { LiveFullMovie = new() { AssetCode = "" } }, new() { LiveFullMovie = new() { AssetCode = "a" } },
            }.Select(s => s.IsMovie));
        // Two underscores join the sound name and the cue name, and they stay in front when the
        // sound name is null.
        Assert.Equal(
            ["s__c", "s", "__c"],
            new LiveVoiceEffect[]
            {
                new() { SoundName = "s", CueName = "c" }, new() { SoundName = "s", CueName = "" }, new() { CueName = "c" },
            }
            .Select(v => v.CueHandlerKey));
    }

    [Theory]
    [InlineData(null, true), InlineData("soon", true), InlineData("2024-05-01T12:00:00", false), InlineData("2024-05-01T11:59:59", true)]
    public void The_april_line_is_there_from_its_moment_on(string? beganAt, bool isAvailable)
    {
        var setting = MessagePackSerializer.Deserialize<LiveSetting>(
            MessagePackSerializer.Serialize(new LiveSetting { AprilJudgeLineBeganAtString = beganAt }));
        // The comparison is strict: with the clock held at 12:00:00, a start at 11:59:59 gives
        // true and one at 12:00:00 gives false. Missing or unreadable text counts as a start long
        // past.
        WallClock.Set(static () => new(2024, 5, 1, 12, 0, 0));
        try
        {
            GlobalDataManager.Instance.CurrentTime = WallClock.Now;
            Assert.Equal(isAvailable, setting.AprilJudgeLineAvailable);
        }
        finally
        {
            WallClock.Set(null);
        }
    }

    [Fact]
    public void Settings_travel_with_the_player()
    {
        var config = new DALU2.SystemConfig { IsNoticeOthers = true, TextSpeedPage = DALU2.SystemConfig.TextSpeedType.Max };
        (config.VoiceVolume.Value, config.VoiceVolume.IsMute) = (12, true);
        var other = new DALU2.SystemConfig();
        // The copy must override the second config's own values. BgmVolume shows that muting one
        // volume leaves another alone.
        other.Initialize(config.CopyUserGameSetting());
        Assert.Equal((12, true, false, true), (other.VoiceVolume.Value, other.VoiceVolume.IsMute, other.BgmVolume.IsMute, other.IsNoticeOthers));
        Assert.Equal(config.TextSpeedPage, other.TextSpeedPage);
    }

    [Fact]
    public void A_list_of_files_is_read_as_far_as_it_is_known()
    {
        // One more element in the list and in the first file; the second file lacks its size.
        var catalog = MessagePackSerializer.Deserialize<RawAssetCatalog>(Convert.FromHexString("92" + "82" + "A161" + "93A1760901" + "A162" + "91A177" + "C0"));
        // Elements are read by position, version before size, so the short entry keeps the default
        // size 0.
        Assert.Equal(("v", 9, "w", 0), (catalog.GetInfo("a").Version, catalog.GetInfo("a").Size, catalog.GetInfo("b").Version, catalog.GetInfo("b").Size));
        Assert.Throws<KeyNotFoundException>(() => catalog.GetInfo("A"));
        // 0x90 is an array without elements, so no dictionary arrives at all; the lookup still has
        // to fail as it does for an unknown name.
        Assert.Throws<KeyNotFoundException>(() => MessagePackSerializer.Deserialize<RawAssetCatalog>((byte[])[0x90]).GetInfo("a"));
        // The same name twice.
        Assert.Throws<MessagePackSerializationException>(() => MessagePackSerializer.Deserialize<RawAssetCatalog>(Convert.FromHexString("9182A161C0A161C0")));
    }

    [Fact]
    public void Voices_lie_in_the_folder_of_whoever_speaks()
    {
        var ren = new Character { Id = 1L << 32, EnglishFirstNameUpperCase = "REN" };
        // CharacterVoice gets just an id and finds the character in this shared table; an id that
        // isn't there, such as 1, gives null.
        GlobalDataManager.Instance.Characters[ren.Id] = ren;
        try
        {
            Assert.Equal(
                ["voice/ren/hello", "voice/ren/vo_ren_kx_garden_job_start_2", "voice/ren/vo_ren_bye"],
                new[]
                {
                    AudioPathResolver.MyPageVoice(ren, "hello"),
                    AudioPathResolver.WorkStartFinish(ren, "start", 2), AudioPathResolver.CharacterVoice(ren.Id, "bye")!,
                }
                    .Select(e => e.CueSheetName));
            Assert.Matches("^voice/ren/vo_ren_kx_live_start[12]$", AudioPathResolver.LiveStart(ren).CueSheetName);
            Assert.Null(AudioPathResolver.CharacterVoice(1, "bye"));
        }
        finally
        {
            GlobalDataManager.Instance.Characters.Clear();
        }
    }

    /// <summary>Short texts as letters, everything else as bytes.</summary>
    static string Spell(byte[] bytes)
    {
        var spelled = new StringBuilder();
        for (int i = 0; i < bytes.Length; i++)
        {
            bool isText = bytes[i] is > 0xA0 and < 0xC0;
            // A short text keeps its length in the low five bits of its marker, so A2 means 2
            // bytes. For other markers the table tells how many bytes follow. One that isn't
            // listed counts as having none, and its payload would be taken for markers, so extend
            // the table before a record needs it.
            int length = isText ? bytes[i] & 31 : bytes[i] switch { 0xCC => 1, 0xCD or 0xDE => 2, 0xCA => 4, 0xCB or 0xCF => 8, _ => 0 };
            spelled.Append(' ').Append(isText ? $"'{Encoding.UTF8.GetString(bytes, i + 1, length)}'" : Convert.ToHexString(bytes, i, 1 + length));
            i += length;
        }
        return spelled.ToString()[1..];
    }
}
