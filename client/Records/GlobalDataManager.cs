using System.Globalization;

namespace DALU2;

/// <summary>What the whole library shares once a game server has sent it.</summary>
public sealed class GlobalDataManager
{
    /// <summary>A clock that runs on from the end of all dates would break.</summary>
    const int LastYear = 3000;

    /// <summary>How far the server's clock is ahead of this machine's.</summary>
    TimeSpan ahead;

    public static GlobalDataManager Instance { get; } = new();

    /// <summary>By their ids.</summary>
    public Dictionary<long, Character> Characters { get; } = [];

    /// <summary>Hears of the server's time whenever an answer tells it.</summary>
    public Action<DateTime>? OnReceiveCurrentTime { get; set; }

    /// <summary>The library's own settings, made on first use.</summary>
    public SystemConfig SystemConfig
    {
        get
        {
            if (field != null) return field;
            field = new();
            field.Initialize();
            return field;
        }
    }

    /// <summary>The server's time since it was last told; until then this machine's.</summary>
    public DateTime CurrentTime
    {
        get => WallClock.Now + ahead;
        set
        {
            ahead = value - WallClock.Now;
            OnReceiveCurrentTime?.Invoke(CurrentTime);
        }
    }

    /// <param name="hasOther">Makes no difference.</param>
    public IReadOnlyCollection<Character> GetCharacters(bool hasOther) => Characters.Values;

    /// <summary>Answers without a valid time leave the clock alone.</summary>
    public void UpdateCurrentTime(ServerResponse response)
    {
        if (DateTime.TryParse(response.CurrentTime, CultureInfo.InvariantCulture, out var time) && time.Year <= LastYear) CurrentTime = time;
    }
}
