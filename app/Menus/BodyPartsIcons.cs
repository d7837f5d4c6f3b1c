namespace Vemlo;

/// <summary>A row of small figures that tell what an exercise or a program works.</summary>
public sealed class BodyPartsIcons : Component
{
    /// <summary>Gives the others their size.</summary>
    [Authored] Image first = null!;
    readonly List<Image> icons = [];

    public void Show(IReadOnlyList<TrainingProgramBodyParts> parts)
    {
        while (icons.Count < parts.Count) icons.Add(icons.Count == 0 ? first : first.Object.Copy(Transform).Get<Image>()!);
        first.Object.Active = parts.Count > 0;
        for (int i = 0; i < icons.Count; i++)
        {
            icons[i].Object.Active = i < parts.Count;
            if (i < parts.Count) icons[i].Sprite = StyleSheet.Current.Look($"part.{parts[i].ToString().ToLowerInvariant()}");
        }
    }
}
