/*
 * Lays tears over a face by copying its eye and mouth meshes, giving the copies the tear material
 * and refreshing them in each late update. Building fills two lists: namidaRenderers, whose slots
 * receive the shader values and the visibility, and rendererPairs, whose copies receive the blend
 * shape weights of their sources. The slots may also be authored or searched for, but pairs come
 * from building alone. The material has to be assigned before building, since both the settings
 * and the copies take it from namidaMaterial.
 */
namespace Tavit;

/// <summary>
/// Tears: drawn on copies of the eyes' and the mouth's meshes, which follow the face and wear the tear material. Its settings are the
/// shader's properties and bear their names, so that clips can move each of them.
/// </summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class NamidaController : Component
{
    const string CopyEnding = "Namida";
    static readonly string[] FaceObjects = ["M_Eye_B_Def", "M_Mth_B_Def"];

    /// <summary>
    /// One table serves both directions, reading from a material and writing to a block. A new
    /// setting needs a field and a row here; without the row its value never reaches the shader.
    /// </summary>
    static readonly (PropertyId Property, Setting Of)[] Settings =
    [
        ("_Drop_Size_X", static t => ref t._Drop_Size_X), ("_Drop_Size_Y", static t => ref t._Drop_Size_Y),
        ("_Drop_Offset_X", static t => ref t._Drop_Offset_X), ("_Drop_Offset_Y", static t => ref t._Drop_Offset_Y),
        ("_Puddle_Rotate", static t => ref t._Puddle_Rotate), ("_Drop_Rotate", static t => ref t._Drop_Rotate),
        ("_Mirror_X", static t => ref t._Mirror_X), ("_Drop_Noise_X", static t => ref t._Drop_Noise_X),
        ("_Drop_Noise_Y", static t => ref t._Drop_Noise_Y), ("_Drop_Noise_Power", static t => ref t._Drop_Noise_Power),
        ("_Drop_Noise_Scale", static t => ref t._Drop_Noise_Scale), ("_Drop_Slide", static t => ref t._Drop_Slide),
        ("_Drop_Opacity", static t => ref t._Drop_Opacity), ("_Normal_Strange", static t => ref t._Normal_Strange),
        ("_Puddle_Size_X", static t => ref t._Puddle_Size_X), ("_Puddle_Size_Y", static t => ref t._Puddle_Size_Y),
        ("_Puddle_Offset_X", static t => ref t._Puddle_Offset_X), ("_Puddle_Offset_Y", static t => ref t._Puddle_Offset_Y),
        ("_Puddle_Noise_X", static t => ref t._Puddle_Noise_X), ("_Puddle_Noise_Y", static t => ref t._Puddle_Noise_Y),
        ("_Puddle_Noise_X_Speed", static t => ref t._Puddle_Noise_X_Speed),
        ("_Puddle_Noise_Y_Speed", static t => ref t._Puddle_Noise_Y_Speed), ("_Puddle_Noise_Power", static t => ref t._Puddle_Noise_Power),
        ("_Puddle_Noise_Scale", static t => ref t._Puddle_Noise_Scale), ("_Puddle_Opacity", static t => ref t._Puddle_Opacity),
        ("_Matcap_Bias", static t => ref t._Matcap_Bias),
    ];

    /// <summary>
    /// Returns the field itself by reference, so setting(this) can stand on the left of an
    /// assignment.
    /// </summary>
    delegate ref float Setting(NamidaController tears);

    [Authored] public Material? namidaMaterial;
    /// <summary>
    /// These values last only where the material lacks the property; OnCreated overwrites the
    /// others, authored ones included.
    /// </summary>
    [Authored] public float _Drop_Size_X = .1f, _Drop_Size_Y = .0939f, _Drop_Offset_X = -2.13f, _Drop_Offset_Y = .23f,
        _Puddle_Rotate = -.06f, _Drop_Rotate = -.06f, _Mirror_X, _Drop_Noise_X, _Drop_Noise_Y, _Drop_Noise_Power = .942f,
        _Drop_Noise_Scale = 5.5f, _Drop_Slide = 1.015f, _Drop_Opacity = .999f, _Normal_Strange = 1, _Puddle_Size_X = .0588f,
        _Puddle_Size_Y = .168f, _Puddle_Offset_X = -1.21f, _Puddle_Offset_Y = .45f, _Puddle_Noise_X = .31f, _Puddle_Noise_Y,
        _Puddle_Noise_X_Speed, _Puddle_Noise_Y_Speed, _Puddle_Noise_Power = .966f, _Puddle_Noise_Scale = 13.3f, _Puddle_Opacity = .697f,
        _Matcap_Bias;
    [Authored] public bool shouldFindRenderersOnAwake;
    /// <summary>
    /// Written to the listed renderers in each late update, so switching one of them elsewhere
    /// doesn't last.
    /// </summary>
    [Authored] public bool areNamidaRenderersActive = true;
    [Authored] public List<RendererWithMaterialIndex> namidaRenderers = [];
    /// <summary>
    /// Owned by this component: the copies are destroyed on rebuilding and together with it.
    /// </summary>
    [Authored] List<SceneObject> selfBuiltFaceObjects = [];

    /// <summary>
    /// Empty unless the copies were built by this instance; renderers that were only found or
    /// authored get no shape weights from here.
    /// </summary>
    readonly List<RendererPair> rendererPairs = [];

    /// <summary>A part of the face and its copy.</summary>
    public readonly record struct RendererPair(SkinnedRenderer SourceRenderer, SkinnedRenderer TargetRenderer)
    {
        public void CopyBlendShapeWeights()
        {
            // A pair stays listed after one of its renderers is destroyed, so it is passed over
            // here.
            if (!SourceRenderer.IsAlive || !TargetRenderer.IsAlive) return;
            // Shapes are matched by index, not by name. With 40 shapes on one side and 38 on the
            // other, 0 to 37 are copied.
            int count = Math.Min(SourceRenderer.ShapeCount, TargetRenderer.ShapeCount);
            for (int i = 0; i < count; i++) TargetRenderer.SetShape(i, SourceRenderer.GetShape(i));
        }
    }

    /// <summary>Gives a character tears.</summary>
    public static NamidaController BuildNamidaControllerAndFaceObjects(SceneObject rootObject, Material? namidaMaterial)
    {
        var controller = rootObject.Add<NamidaController>();
        controller.namidaMaterial = namidaMaterial;
        // The material is assigned only after Add, so the settings are read here instead of
        // relying on OnCreated.
        controller.ApplyPropertiesFromSourceMaterial();
        controller.BuildNamidaFaceObjects();
        return controller;
    }

    protected override void OnCreated()
    {
        if (shouldFindRenderersOnAwake) FindNamidaRenderers();
        ApplyPropertiesFromSourceMaterial();
    }

    /// <summary>
    /// Runs late so that settings and shapes moved by this frame's animation reach the tears in the
    /// same frame.
    /// </summary>
    protected override void OnLateUpdate() => ApplyToRenderers();

    protected override void OnDestroyed() => DestroySelfBuiltFaceObjects();

    public List<SceneObject> BuildNamidaFaceObjects()
    {
        // The old copies go first, then both lists that refer to them. Calling this again
        // therefore replaces the tears, and also drops slots that were authored or found.
        DestroySelfBuiltFaceObjects();
        rendererPairs.Clear();
        namidaRenderers = [];
        // The whole name has to match, apart from case, so a copy such as "M_Eye_B_DefNamida"
        // isn't taken for a face.
        var faces = Object.FindAll<Renderer>(inactive: true)
            .FindAll(r => FaceObjects.Contains(r.Object.Name, StringComparer.OrdinalIgnoreCase));
        foreach (var face in faces)
        {
            var copy = face.Object.Copy(face.Transform.Parent);
            copy.Name = face.Object.Name + CopyEnding;
            var renderer = copy.Get<Renderer>()!;
            if (face is SkinnedRenderer source && renderer is SkinnedRenderer target)
            {
                // A copy would look for bones by their names; these may have been assigned.
                target.Bones = source.Bones;
                rendererPairs.Add(new(source, target));
            }
            // Keeps the number of slots: a face with three materials wears the tear material three
            // times.
            renderer.Materials = [.. renderer.Materials.Select(_ => namidaMaterial)];
            namidaRenderers.AddRange(RendererWithMaterialIndex.BuildFromAllMaterials(renderer));
            selfBuiltFaceObjects.Add(copy);
        }
        // This is the component's own list. Destroying the copies puts a new list in its place, so
        // a caller's reference then still holds the destroyed objects.
        return selfBuiltFaceObjects;
    }

    /// <summary>
    /// Leaves namidaRenderers and rendererPairs as they are; their users check whether each entry
    /// is still alive.
    /// </summary>
    public void DestroySelfBuiltFaceObjects()
    {
        foreach (var built in selfBuiltFaceObjects) built.Destroy();
        selfBuiltFaceObjects = [];
    }

    /// <summary>
    /// The condition accepts whatever it is offered, so the visibility and values of these tears
    /// will then apply to ordinary renderers below this object too.
    /// </summary>
    public void FindNamidaRenderers() => namidaRenderers = RendererWithMaterialIndex.FindWhere(Object.FindAll<Renderer>(), static _ => true);

    /// <summary>
    /// Slots of one renderer share its object, so two slots yield one entry; dead renderers yield
    /// none.
    /// </summary>
    public List<SceneObject> GetNamidaObjects() => [.. namidaRenderers.Select(r => r.renderer.Alive()?.Object).OfType<SceneObject>().Distinct()];

    public void ApplyPropertiesFromSourceMaterial() => ApplyPropertiesFromSourceMaterial(namidaMaterial);

    /// <summary>
    /// Without a material the settings stay as they are, and so does each one whose property the
    /// material lacks.
    /// </summary>
    public void ApplyPropertiesFromSourceMaterial(Material? sourceMaterial)
    {
        if (sourceMaterial == null) return;
        foreach (var (property, setting) in Settings)
            if (sourceMaterial.Has(property)) setting(this) = sourceMaterial.GetFloat(property);
    }

    public void ApplyFloatProperties(ShaderValues block)
    {
        foreach (var (property, setting) in Settings) block.Set(property, setting(this));
    }

    public void ApplyToRenderers()
    {
        foreach (var slot in namidaRenderers)
        {
            if (slot.renderer.Alive() is not { } renderer) continue;
            if (renderer.Enabled != areNamidaRenderersActive) renderer.Enabled = areNamidaRenderersActive;
            ApplyFloatProperties(renderer.SlotValues(slot.materialIndex));
        }
        foreach (var pair in rendererPairs) pair.CopyBlendShapeWeights();
    }
}

/// <summary>Carries a character's tear material.</summary>
public sealed class NamidaMaterialHolder : Component
{
    [Authored] public Material? namidaMaterial;
}
