using Tavit.Blush;

namespace Tavit.Costumes;

/// <summary>What a costume is put together from.</summary>
public sealed record CostumeSet(SceneObject? costume, SceneObject? hairstyle = null, SceneObject? accessory = null, TextureSet? textureSet = null);

/// <summary>Marks a head whose meshes already follow one head bone.</summary>
public sealed class FaceMeshesAreSkinnedToken : Component;

/// <summary>Puts a character together from head, body and hair, which become one tree. To be done in the bind pose.</summary>
public static class Costuming
{
    const string ModelParent = "MODEL";
    internal const string HeadBonePath = "Reference/Hips/Spine/Spine1/Spine2/Spine3/Neck/Head";

    /// <summary>Joins the head, and the hair, to the body.</summary>
    /// <returns>The body's root, which takes the head's name; none, with nothing changed, when something important is missing.</returns>
    public static SceneObject? ApplyCostume(SceneObject? headRoot, SceneObject? bodyRoot, SceneObject? hairstyleRoot)
    {
        if (headRoot.Alive() == null || bodyRoot.Alive() == null)
        {
            Log.Error("Error: head or body is null");
            return null;
        }
        var (head, body) = (headRoot!, bodyRoot!);
        if (body.Transform.Children.FirstOrDefault(child => child.Name == ModelParent) is not { } model)
        {
            Log.Error($"<b>{body}</b> : Model parent not found: <b>{ModelParent}</b>");
            return null;
        }
        if (FindHeadBone(body) is not { } headBone)
        {
            Log.Error("Head bone not found");
            return null;
        }
        ApplyFangs(head, body, headBone);
        AttachHead(head, body, headBone, model);
        if (hairstyleRoot.Alive() is { } hair) Hairstyling.ApplyHairstyle(body, hair);
        var scaler = body.GetOrAdd<CharaScaler>();
        if (head.Get<CharaScalerDataHolder>() is { } sizes) scaler.SetScalerData(sizes.charaScalerData);
        MoveLookNodes(head, body);
        TakeOverFace(head, body);
        foreach (var part in body.FindAll<IAssembled>(inactive: true)) part.OnAssembled(body);
        body.Name = head.Name;
        DestroyDetached(head);
        return body;
    }

    public static Transform? FindHeadBone(SceneObject root) => root.Transform.Find(HeadBonePath) ?? root.FindBoneBySubstring("Head");

    /// <summary>A character in his usual outfit, from the shipped templates.</summary>
    public static SceneObject? LoadDefaultCostumedCharacter(string characterName)
    {
        var head = GameAssets.Load<Template>($"Template/Chara/{characterName}/Base/{characterName}");
        var body = GameAssets.Load<Template>($"Template/Chara/{characterName}/Costume/Default/Default");
        var made = ApplyCostume(head?.Instantiate(), body?.Instantiate(), null);
        if (made != null) made.Name = characterName;
        return made;
    }

    /// <summary>Takes the tree out of its place at once: searches in this frame don't find it any more.</summary>
    internal static void DestroyDetached(SceneObject root)
    {
        root.Transform.SetParent(null);
        root.Destroy();
    }

    static void ApplyFangs(SceneObject head, SceneObject body, Transform headBone)
    {
        if (head.Get<FangConstraint>() is not { } own) return;
        var marker = body.Get<FangMarker>();
        foreach (var fang in own.fangs)
        {
            if (fang.Alive() == null) continue;
            fang!.Object.Active = marker != null;
            if (marker == null) continue;
            if (fang.Object.Get<Renderer>() is { } renderer) renderer.Enabled = true;
            fang.SetParent(headBone);
        }
        if (marker == null) return;
        var worn = body.Add<FangConstraint>();
        worn.clampWeights = own.clampWeights;
        worn.Initialize(own.mouthRenderer, own.fangs);
        marker.Destroy();
    }

    static void AttachHead(SceneObject head, SceneObject body, Transform headBone, Transform model)
    {
        List<Renderer> renderers = [.. head.FindAll<Renderer>()
            .Select(r => r is MeshRenderer plain ? MeshToSkinnedRenderer.ConvertToSkinnedMeshRenderer(plain, null, null) : r)];
        if (FindHeadBone(head) != null)
        {
            var skinned = head.FindAll<SkinnedRenderer>(inactive: true);
            // Which bones they mean has to be known before any of them moves.
            foreach (var renderer in skinned) renderer.Bones = [.. renderer.Bones];
            HierarchyMerging.MergeHierarchy(head, body);
            HierarchyMerging.FixUpBones(skinned, head, body);
        }
        else
        {
            bool isSkinned = head.Get<FaceMeshesAreSkinnedToken>() != null;
            foreach (var renderer in renderers.OfType<SkinnedRenderer>())
            {
                if (!isSkinned && renderer.Mesh != null) renderer.Mesh = RebuildMesh(renderer.Mesh);
                (renderer.Bones, renderer.Root) = ([headBone], headBone);
            }
        }
        foreach (var renderer in renderers)
        {
            var place = new LocalOrientation(renderer.Transform);
            renderer.Transform.SetParent(model);
            place.ApplyToTransform(renderer.Transform);
        }
    }

    /// <summary>A copy that follows one bone stiffly, the mesh's coordinates being that bone's.</summary>
    internal static Mesh RebuildMesh(Mesh mesh)
    {
        var copy = Mesh.Read(mesh.ToBytes());
        copy.BoneIndices = new uint[copy.Positions.Length];
        copy.BoneWeights = new Vector4[copy.Positions.Length];
        Array.Fill(copy.BoneWeights, Vector4.UnitX);
        (copy.Bones, copy.BindPoses) = (["Head"], [Matrix4x4.Identity]);
        copy.Changed();
        return copy;
    }

    static void MoveLookNodes(SceneObject head, SceneObject body)
    {
        string[] names = ["H_3_LookGrp", "C_3_FaceLookLocator"];
        if (names.All(name => body.FindChildByName(name) != null)) return;
        foreach (string name in names)
        {
            if (body.FindChildByName(name) is { } old) DestroyDetached(old.Object);
            head.FindChildByName(name)?.SetParent(body.Transform);
        }
    }

    /// <summary>What a head knows about its face stays with the body.</summary>
    static void TakeOverFace(SceneObject head, SceneObject body)
    {
        if (head.Get<EyeLookDataHolder>() is { } looks && body.Get<EyeLookNew>() is { } eyes) eyes.eyeLookData = looks.eyeLookData;
        body.GetOrAdd<AutoLookAtTargetToggle>();
        if (head.Get<NamidaMaterialHolder>() is { } tears) body.GetOrAdd<NamidaMaterialHolder>().namidaMaterial = tears.namidaMaterial;
        if (head.Get<BlushToken>() == null) return;
        body.Add<BlushController>();
        body.Add<BlushRigger>();
    }
}
