namespace Tavit;

/// <summary>Connects spring bones again, by names, after their character was put together from several trees.</summary>
public sealed class SpringBoneNodeRelocator : Component
{
    [Authored] List<SpringBoneEntry>? entries;

    public void RelocateNodes(SceneObject? rootObject)
    {
        foreach (var entry in entries ?? []) entry.RelocateNodes(rootObject);
    }

    /// <summary>The names of everything that a spring bone refers to, taken while all of it exists.</summary>
    public sealed class SpringBoneEntry
    {
        [Authored] public SpringBone? springBone;
        [Authored] public string tailMarker = "", pivotNode = "";
        [Authored] public List<string>? sphereColliders, capsuleColliders, panelColliders;

        public SpringBoneEntry() { }

        public SpringBoneEntry(SpringBone springBone)
        {
            this.springBone = springBone;
            (tailMarker, pivotNode) = (springBone.tailMarker?.Name ?? "", springBone.pivotNode?.Name ?? "");
            (sphereColliders, capsuleColliders, panelColliders) =
                (Names(springBone.sphereColliders), Names(springBone.capsuleColliders), Names(springBone.panelColliders));
        }

        public static SpringBoneEntry CreateFromBone(SpringBone springBone) => new(springBone);

        static List<string> Names(IEnumerable<SpringCollider?>? colliders) =>
            [.. (colliders ?? []).Where(c => c.Alive() != null).Select(c => c!.Object.Name)];

        /// <summary>Looks the names up in the tree, the last of equal ones counting; what is missing is reported.</summary>
        public static void RelocateNodes(SceneObject root, IEnumerable<SpringBoneEntry> relocators)
        {
            var transforms = SceneObjectUtil.BuildNameToObjectMap(root.AllTransforms());
            var spheres = root.BuildNameToComponentMap<SpringSphereCollider>();
            var capsules = root.BuildNameToComponentMap<SpringCapsuleCollider>();
            var panels = root.BuildNameToComponentMap<SpringPanelCollider>();
            foreach (var entry in relocators)
            {
                if (entry.springBone.Alive() is not { } bone) continue;
                bone.tailMarker = Find(transforms, entry.tailMarker);
                bone.pivotNode = Find(transforms, entry.pivotNode);
                bone.sphereColliders = FindAll(spheres, entry.sphereColliders);
                bone.capsuleColliders = FindAll(capsules, entry.capsuleColliders);
                bone.panelColliders = FindAll(panels, entry.panelColliders);
            }

            T? Find<T>(Dictionary<string, T> map, string name) where T : class
            {
                if (string.IsNullOrWhiteSpace(name)) return null;
                if (map.TryGetValue(name, out var found)) return found;
                Log.Error($"<b>{root.Name}</b> : 子供が見つかりません: <b>{name}</b>");
                return null;
            }

            T[] FindAll<T>(Dictionary<string, T> map, List<string>? names) where T : class => [.. (names ?? []).Select(n => Find(map, n)).OfType<T>()];
        }

        /// <summary>The same for one bone; the first of equal names counts, and what is missing is left out silently.</summary>
        public void RelocateNodes(SceneObject? root)
        {
            if (springBone.Alive() is not { } bone) return;
            root = FindRoot(root, bone);
            bone.tailMarker = tailMarker == "" ? null : root.FindChildByName(tailMarker);
            bone.pivotNode = pivotNode == "" ? null : root.FindChildByName(pivotNode);
            bone.sphereColliders = FindAll<SpringSphereCollider>(sphereColliders);
            bone.capsuleColliders = FindAll<SpringCapsuleCollider>(capsuleColliders);
            bone.panelColliders = FindAll<SpringPanelCollider>(panelColliders);

            T[] FindAll<T>(List<string>? names) where T : SpringCollider
            {
                var present = root.FindAll<T>(inactive: true);
                return [.. (names ?? []).Select(name => present.Find(c => c.Object.Name == name)).OfType<T>()];
            }
        }

        /// <summary>The given one, else the character that the bone belongs to.</summary>
        public static SceneObject FindRoot(SceneObject? inputRoot, SpringBone springBone)
        {
            if (inputRoot != null) return inputRoot;
            if (springBone.Object.FindAbove<SpringManager>() is { } manager) return manager.Object;
            var top = springBone.Transform;
            while (top.Parent != null) top = top.Parent;
            return top.Object;
        }

        public override string ToString() => springBone?.Object.Name ?? "<null>";
    }
}
