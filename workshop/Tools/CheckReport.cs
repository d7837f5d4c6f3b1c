namespace Tavit.CharaErrorCheck;

/// <summary>A line of a report, and what it is about.</summary>
public sealed class ReportItem(string message = "", SceneObject? context = null)
{
    public ReportItem(SceneObject context) : this(context.Name, context) { }

    public string Message { get; set; } = message;

    public SceneObject? Context { get; set; } = context;

    public override string ToString() => Message;
}

/// <summary>What a check has found. Each part of it may bring a report of its own, which then stands below a title.</summary>
public sealed class CheckReport
{
    readonly List<ReportItem> errors = [], warnings = [];

    public IReadOnlyList<ReportItem> Errors => errors;

    public IReadOnlyList<ReportItem> Warnings => warnings;

    public bool HasErrors => errors.Count > 0;

    public bool HasWarnings => warnings.Count > 0;

    public void AddError(ReportItem item) => errors.Add(item);

    public void AddWarning(ReportItem item) => warnings.Add(item);

    /// <summary>A blank line between others.</summary>
    public void AddEmptyError() => AddError(new());

    public void AddEmptyWarning() => AddWarning(new());

    public void AddErrors(string title, IReadOnlyCollection<ReportItem> items) => AddGroup(errors, title, items);

    public void AddWarnings(string title, IReadOnlyCollection<ReportItem> items) => AddGroup(warnings, title, items);

    public void AppendReport(string title, CheckReport report)
    {
        AddErrors(title, report.errors);
        AddWarnings(title, report.warnings);
    }

    static void AddGroup(List<ReportItem> lines, string title, IReadOnlyCollection<ReportItem> items)
    {
        if (items.Count > 0) lines.AddRange([new(title), .. items, new()]);
    }

    public string BuildErrorString() => string.Join('\n', errors);

    public string BuildWarningString() => string.Join('\n', warnings);
}
