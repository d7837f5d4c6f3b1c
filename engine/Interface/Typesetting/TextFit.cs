namespace Engine;

/// <summary>How a text deals with a box that is too small for it.</summary>
public enum TextFit
{
    /// <summary>One line that shrinks to 60 % and then breaks.</summary>
    Line,
    /// <summary>Breaks into lines, then shrinks to 60 %.</summary>
    Lines,
    /// <summary>Stays as it is and runs over the edge; the caller has broken it.</summary>
    Overflow,
}
