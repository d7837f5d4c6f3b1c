namespace Vemlo;

static class InstructorColor
{
    /// <summary>Whatever is painted "his" below an object gets the colour of one instructor.</summary>
    public static void PaintFor(this SceneObject part, long instructor) => part.GetOrAdd<Palette>().Set("his", $"instructor.{instructor}");
}
