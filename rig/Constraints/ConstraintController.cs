namespace Tavit;

/// <summary>A character's constraints. Each runs after those that move what it depends on.</summary>
public sealed class ConstraintController : Component
{
    [Authored] public TavitPointConstraint?[]? pointConstraints;
    [Authored] public TavitOrientConstraint?[]? orientConstraints;
    [Authored] public TavitAimConstraint?[]? aimConstraints;

    ITavitConstraint[] constraints = [];
    bool isInitialized;

    protected override void OnStarted() => InitializeConstraints(forceReinitialize: false);

    /// <param name="forceReinitialize">Also when it was done before: needed after the lists changed.</param>
    public void InitializeConstraints(bool forceReinitialize)
    {
        if (isInitialized && !forceReinitialize) return;
        var valid = new List<ITavitConstraint>();
        AddValid(pointConstraints ??= [], nameof(pointConstraints));
        AddValid(aimConstraints ??= [], nameof(aimConstraints));
        AddValid(orientConstraints ??= [], nameof(orientConstraints));
        constraints = ConstraintDependencyResolver.ResolveConstraints(valid);
        foreach (var constraint in constraints) constraint.Initialize();
        isInitialized = true;

        void AddValid(IReadOnlyList<ITavitConstraint?> source, string label)
        {
            for (int i = 0; i < source.Count; i++)
                if (source[i] is { IsValid: true } constraint) valid.Add(constraint);
                else Log.Error($"<b>{Object.Name}</b> の <b>{label}</b>に<b>無効なコンストレイント</b>があります（<b>番号： {i}</b>）");
        }
    }

    public void UpdateConstraints()
    {
        foreach (var constraint in constraints)
            if (constraint.Enabled) constraint.Apply();
    }

    public bool IsObjectConstrained(Transform objectToFind) => this.GetAllConstraints().Exists(c => c.GetConstrainedObject() == objectToFind);
}
