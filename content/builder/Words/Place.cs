namespace Content.Words;

/// <summary>Where a text stands, so that a fault can be found with one click.</summary>
public readonly record struct Place(string File, int Line)
{
    public override string ToString() => $"{File}({Line})";
}
