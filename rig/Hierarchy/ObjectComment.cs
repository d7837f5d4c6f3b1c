namespace Tavit;

/// <summary>Does nothing: a place in the markup for a note about its object.</summary>
public sealed class ObjectComment : Component
{
    [Authored] public string comment = "";
}
