namespace Engine;

/// <param name="X">The left edge of its box, from the area's.</param>
/// <param name="Baseline">From the area's upper edge.</param>
readonly record struct TextLine(int First, int End, float X, float Baseline, float Width);
