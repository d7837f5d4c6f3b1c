namespace Tavit;

public static class FacialUtilities
{
    /// <summary>A face without any expression, looking straight ahead.</summary>
    public static void ResetFacial(SceneObject charaRoot)
    {
        foreach (var renderer in charaRoot.FindAll<SkinnedRenderer>(inactive: true))
            for (int i = 0; i < renderer.ShapeCount; i++) renderer.SetShape(i, 0);
        charaRoot.Get<EyeLookNew>()?.ResetEyeLookAnimation();
    }
}
