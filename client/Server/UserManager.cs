using R3;

namespace DALU2;

/// <summary>The player as the game server told him last. Two kinds of his points come back with time, up to their limits.</summary>
public sealed class UserManager
{
    const int SecondsPerBp = 1800;

    readonly Subject<User> userUpdateEvent = new();

    public static UserManager Instance { get; } = new();

    public User? User { get; private set; }

    public Observable<User> UserUpdateEvent => userUpdateEvent;

    public int CurrentNubrel => User?.Nubrel ?? 0;

    public int CurrentBp => Bp.Current;

    public int CurrentWp => Wp.Current;

    public TimeSpan NextBpRecoveryTime => Bp.UntilNext;

    public TimeSpan NextWpRecoveryTime => Wp.UntilNext;

    public double BpFullRecoverySec => Bp.SecondsUntilFull;

    public double WpFullRecoverySec => Wp.SecondsUntilFull;

    Points Bp => User is { } user ? new(user.Bp, user.MaxBp, SecondsPerBp, user.BpUpdatedAt) : default;

    Points Wp => User is { } user ? new(user.Wp, user.MaxWp, user.RecoverySecondPerWp, user.WpUpdatedAt) : default;

    public void UpdateData(User user)
    {
        User = user;
        userUpdateEvent.OnNext(user);
    }

    /// <param name="Told">How many there were at that moment.</param>
    /// <param name="Period">Seconds in which one comes back; with 0 none does.</param>
    readonly record struct Points(int Told, int Max, int Period, DateTime Moment)
    {
        public int Current => Recovers ? (int)Math.Clamp(Told + Math.Truncate(Passed / Period), Told, Max) : Told;

        public TimeSpan UntilNext => Recovers ? TimeSpan.FromSeconds((Current - Told + 1.0) * Period - Passed) : default;

        public double SecondsUntilFull => Recovers ? (Max - Told) * (double)Period - Math.Truncate(Passed) : 0;

        bool Recovers => Told < Max && Period > 0;

        double Passed => (GlobalDataManager.Instance.CurrentTime - Moment).TotalSeconds;
    }
}
