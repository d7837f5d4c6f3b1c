namespace Tavit;

/// <summary>
/// Tells materials that light a head like a ball where the ball's centre is: at the head bone, in the space of each renderer.
/// </summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class HeadNormalController : Component
{
    public const float DefaultOffset = 0;
    public const string DefaultSphereCenterProperty = "_NormalSphereCenter", DefaultHeadBoneName = "Character1_Head";

    /// <summary>Metres above the head bone.</summary>
    [Authored] public float offset = DefaultOffset;
    [Authored] public string sphereCenterProperty = DefaultSphereCenterProperty;
    [Authored] public string headBoneName = DefaultHeadBoneName;

    List<SphereCenterUpdateInfo> sphereCenterInfos = [];

    /// <summary>The centre as one renderer sees it, and the materials that want to know.</summary>
    public sealed record SphereCenterUpdateInfo(Vector4 SphereCenter, IReadOnlyList<Material> Materials)
    {
        public void Apply(PropertyId propertyName)
        {
            for (int i = 0; i < Materials.Count; i++) Materials[i].Set(propertyName, SphereCenter);
        }
    }

    protected override void OnStarted() => Apply();

    protected override void OnLateUpdate()
    {
        if (sphereCenterInfos.Count == 0) return;
        PropertyId property = sphereCenterProperty;
        foreach (var info in sphereCenterInfos) info.Apply(property);
    }

    /// <summary>Looks for head and materials anew.</summary>
    public void Apply()
    {
        sphereCenterInfos = AcquireSphereCenterUpdateInfos(Object, headBoneName, sphereCenterProperty, offset);
        foreach (var info in sphereCenterInfos) info.Apply(sphereCenterProperty);
    }

    /// <returns>The last renderer's centre, or zero.</returns>
    public static Vector4 ApplyTo(SceneObject rootObject, float workOffset, string workSphereCenterProperty, string workHeadBoneName)
    {
        var infos = AcquireSphereCenterUpdateInfos(rootObject, workHeadBoneName, workSphereCenterProperty, workOffset);
        foreach (var info in infos) info.Apply(workSphereCenterProperty);
        return infos.Count > 0 ? infos[^1].SphereCenter : default;
    }

    public static List<SphereCenterUpdateInfo> AcquireSphereCenterUpdateInfos(SceneObject rootObject, string headBoneNameToFind,
        string materialSphereCenterProperty, float sphereOffset)
    {
        PropertyId property = materialSphereCenterProperty;
        var center = rootObject.FindChildByName(headBoneNameToFind) is { } head ? head.Position + Vector3.UnitY * sphereOffset : default;
        var found = new List<SphereCenterUpdateInfo>();
        foreach (var renderer in rootObject.FindAll<Renderer>(inactive: true))
        {
            Material[] materials = [.. Enumerable.Range(0, renderer.Materials.Length)
                .Where(i => renderer.Materials[i]?.Has(property) == true).Select(renderer.OwnMaterial)];
            if (materials.Length > 0) found.Add(new(new(renderer.Transform.ToLocalPoint(center), 0), materials));
        }
        return found;
    }
}
