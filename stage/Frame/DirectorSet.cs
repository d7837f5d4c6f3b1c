namespace DALU2.Live;

/// <summary>The director that carries a branch's time, and others that have a name.</summary>
public sealed class DirectorSet
{
    public sealed class DirectorInfo
    {
        public DirectorInfo() { }

        public DirectorInfo(string name, Director director) => (_name, _director) = (name, director);

        [Authored] string _name = "";
        [Authored] Director? _director;
        /// <summary>A <see cref="LiveTimelineBindingDatabase"/> knows what its tracks move.</summary>
        [Authored] bool _bindingDatabaseEnabled;
        /// <summary>Evaluated in every frame while the master stands still.</summary>
        [Authored] bool _evaluateOnUpdate;

        public string Name => _name;

        public Director? Director => _director.Alive();

        public bool BindingDatabaseEnabled => _bindingDatabaseEnabled;

        public bool EvaluateOnUpdate => _evaluateOnUpdate;
    }

    public DirectorSet() { }

    public DirectorSet(Director master, params IEnumerable<DirectorInfo> others) =>
        (_masterDirector, _subDirectorInfos) = (master, [.. others]);

    [Authored] Director? _masterDirector;
    [Authored] List<DirectorInfo> _subDirectorInfos = [];

    public Director Master => _masterDirector ?? throw new InvalidOperationException("The stage's timelines have no master.");

    public double Time { get => Master.Time; set => Master.Time = value; }

    /// <summary>Everything stands at its beginning; from now on the master leads the others.</summary>
    public void Initialize(DirectorWrap masterWrap)
    {
        Stand(Master, masterWrap);
        foreach (var info in _subDirectorInfos)
        {
            if (info.Director is not { } director) continue;
            Master.Lead(director);
            Stand(director, DirectorWrap.None);
        }

        static void Stand(Director director, DirectorWrap wrap)
        {
            director.Rebuild();
            director.PlaysOnLoad = false;
            director.Time = 0;
            director.Wrap = wrap;
            director.Pause();
        }
    }

    /// <summary>By its name, whatever the case of its letters.</summary>
    public Director? GetSubDirector(string name)
    {
        foreach (var info in _subDirectorInfos)
            if (info.Director is { } director && info.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) return director;
        return null;
    }

    public IEnumerable<Director> GetBindingDatabaseTargetDirectors() =>
        _subDirectorInfos.Where(info => info.BindingDatabaseEnabled).Select(info => info.Director).OfType<Director>();

    /// <summary>While the master plays, it leads the others.</summary>
    public void Update()
    {
        if (Master.State == DirectorState.Playing) return;
        foreach (var info in _subDirectorInfos)
            if (info.EvaluateOnUpdate) info.Director?.Evaluate();
    }
}
