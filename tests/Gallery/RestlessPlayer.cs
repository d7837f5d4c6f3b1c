using System.Diagnostics;
using System.Globalization;
using static Gallery.HurriedGame;

namespace Gallery;

/// <summary>
/// A player who taps, drags and types whatever comes to his hand, changes the window's size, looks away for a while, and comes back on another
/// day. Wherever he ends, there must be a way home, and no day's stamp may be lost.
/// </summary>
sealed class RestlessPlayer
{
    /// <summary>Stands at home whatever the day's training is at.</summary>
    const string Home = "ショップ";
    /// <summary>Seconds of the game in which a player who taps on everything must be home again; and of our own clock, which loading needs.</summary>
    const double WayHome = 600, TimeToLoad = 120;

    const double LongestDay = 1500;

    static readonly string[] Keys = ["Escape", "Escape", "Return", "Space", "Tab", "Tab", "Left", "Right", "Up", "Down", "Backspace", "P", "F11"];
    static readonly (int Width, int Height)[] Sizes = [(1334, 750), (1000, 750), (640, 480), (1600, 700), (500, 900)];

    readonly HurriedGame game;
    readonly Random random;
    readonly (int Weight, Action Do)[] habits;
    readonly Queue<string> diary = new();
    readonly HashSet<string> finishedDays = [];
    string? fault;
    TimeSpan away;

    RestlessPlayer(HurriedGame game, int seed)
    {
        (this.game, random) = (game, new(seed));
        habits =
        [
            (60, TapSomething), (10, TapAnywhere), (8, Drag), (14, PressKey), (2, Write), (1, ChangeSize), (5, LookAway),
        ];
    }

    /// <param name="pictures">A folder for a picture of the screen that is dead.</param>
    /// <param name="seed">Another one does other things. It is told when something goes wrong.</param>
    /// <param name="seconds">How long he plays, on our own clock; in any case until he has finished a day.</param>
    public static void Play(string pictures, int seed, double seconds)
    {
        Chance.Seed(seed);
        var game = new HurriedGame(pictures) { Step = .1f };
        var player = new RestlessPlayer(game, seed);
        Log.Written += line => { if (line.StartsWith("Error", StringComparison.Ordinal)) player.fault ??= line; };
        var evening = WallClock.Now.Date.AddHours(19);
        WallClock.Set(() => evening.AddSeconds(Time.Now) + player.away);
        try
        {
            player.GoHome();
            // Without a finished day there is no stamp to lose.
            for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds || player.finishedDays.Count == 0;) player.PlayForAWhile();
            player.CheckStamps();
            Console.WriteLine($"{player.finishedDays.Count} days of training, {Time.Now / 60:0} minutes of the game");
        }
        catch (Exception e)
        {
            game.KeepNow("the end");
            throw new InvalidOperationException($"Seed {seed}, {Time.Now:0} seconds into the game, after: {string.Join(", ", player.diary)}", e);
        }
    }

    void PlayForAWhile()
    {
        for (int i = random.Next(10, 60); i > 0; i--)
        {
            Choose().Do();
            Pass(random.Next(4) == 0 ? 0 : random.NextDouble() * 1.5f);
            RememberDay();
        }
        // Now and then he does what the game is made for.
        if (random.Next(3) > 0) Train();
        else GoHome();
        if (random.Next(3) > 0) away += TimeSpan.FromHours(random.Next(1, 40));
    }

    /// <summary>He puts the mouse away and lets the game lead him, but can't keep his fingers off it for a whole day.</summary>
    void Train()
    {
        GoHome();
        Note("trains");
        GameData.Instance.IsHandsFreeMode = true;
        for (double end = Time.Now + LongestDay; Time.Now < end && GameData.Instance.TrainingMenu is not { AllProgramsFinished: true, IsTodayMenu: true };)
        {
            if (!Stands<TrainingPlayView>()) game.TapOnward(["スタート", "わかった！", "つぎへ", "とじる", "はい", "トレーニング", "つづきから", "結果を見る"]);
            else if (random.Next(250) == 0) Choose().Do();
            Pass(2);
        }
        RememberDay();
    }

    void RememberDay()
    {
        if (GameData.Instance.TrainingMenu is { AllProgramsFinished: true } menu) finishedDays.Add(menu.DateKey);
    }

    void GoHome()
    {
        var watch = Stopwatch.StartNew();
        for (double end = Time.Now + WayHome; !Shows(Home) || !Stands<HomeView>();)
        {
            if (Time.Now > end && watch.Elapsed.TotalSeconds > TimeToLoad) throw new TimeoutException("There is no way home.");
            // Nobody gets past the first talk without a name.
            if (Focus.Current is TextField) Write();
            if (random.Next(4) == 0) Press("Escape"); else TapSomething();
            Pass(1);
        }
    }

    void CheckStamps()
    {
        GoHome();
        // What counts is what the disk has.
        Preferences.Flush();
        Preferences.Reload();
        GameData.Reload();
        var stamped = GameData.Instance.StampCardDatas.SelectMany(card => card.Stamps)
            .Select(s => GameDataUtil.GetNormalizedDateKey(s.TrainingDateTime)).ToHashSet();
        // The last day's result may still wait to be looked at.
        if (TrainingMenu.GetMenuState() == TrainingMenu.MenuState.Result) finishedDays.Remove(GameData.Instance.TrainingMenu!.DateKey);
        if (finishedDays.Except(stamped).ToArray() is { Length: > 0 } lost) throw new InvalidDataException($"No stamp for {string.Join(", ", lost)}.");
    }

    (int Weight, Action Do) Choose()
    {
        int drawn = random.Next(habits.Sum(habit => habit.Weight));
        return habits.First(habit => (drawn -= habit.Weight) < 0);
    }

    void TapSomething()
    {
        if (game.FindTargets() is not { Count: > 0 } targets)
        {
            TapAnywhere();
            return;
        }
        var (name, place) = targets[random.Next(targets.Count)];
        Note(name);
        game.Tap(place);
        if (random.Next(8) == 0) game.Tap(place);
    }

    void TapAnywhere()
    {
        var place = Anywhere();
        Note(string.Create(CultureInfo.InvariantCulture, $"taps {place.X:0} {place.Y:0}"));
        game.Tap(place);
    }

    void Drag()
    {
        Note("drags");
        game.Drag(Anywhere(), Anywhere());
    }

    void PressKey() => Press(Keys[random.Next(Keys.Length)]);

    void Press(string key)
    {
        Note(key);
        game.Strike(key);
    }

    void Write()
    {
        Note("writes");
        game.Write(new('汗', random.Next(1, 40)));
    }

    void ChangeSize()
    {
        var (width, height) = Sizes[random.Next(Sizes.Length)];
        Note($"{width} × {height}");
        game.Resize(width, height);
    }

    void Pass(double seconds)
    {
        game.Pass((float)seconds);
        if (fault != null) throw new InvalidOperationException(fault);
    }

    void LookAway() => Pass(random.Next(5, 60));

    Vector2 Anywhere() => new(random.Next(game.Width), random.Next(game.Height));

    void Note(string what)
    {
        diary.Enqueue(what);
        if (diary.Count > 12) diary.Dequeue();
    }
}
