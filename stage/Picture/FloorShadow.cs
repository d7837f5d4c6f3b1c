namespace DALU2.Live;

/// <summary>The shadows of performers on the floor: soft and dark where they touch it, and one that the light throws.</summary>
public sealed class FloorShadow : Component
{
    const float Blur = .0045f;
    const int Contact = 0;
    static readonly PropertyId Map = "_FloorShadow", Step = "_BlurStep", Back = "_FloorShadowBack";

    /// <summary>The key light throws a shadow; otherwise it is dark only where they touch the floor.</summary>
    public bool IsThrown { get; set; } = true;

    readonly Material material = new(Shader.Find("Stage/FloorShadow"));
    readonly Material across, down;
    readonly CommandList commands = new("Floor shadow");
    readonly int size = PictureBudget.IsSmall ? 256 : 384;
    readonly RenderTexture drawn, map;
    bool isNew, hasRested;

    public FloorShadow()
    {
        (drawn, map) = (new(size, size, TextureFormat.Rg8) { Name = "Sharp floor shadow" }, new(size, size, TextureFormat.Rg8) { Name = "Floor shadow" });
        (across, down) = (new(material), new(material));
        across.Set(Step, new Vector2(Blur, 0));
        down.Set(Step, new Vector2(0, Blur));
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        Shader.Globals.Set(Map, map);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Shader.Globals.Set(Map, Texture.Black);
    }

    protected override void OnDestroyed()
    {
        drawn.Dispose();
        map.Dispose();
    }

    /// <summary>
    /// Performers who are drawn after the stage leave their shadow for the next frame, and it is drawn in one and blurred in the other: that
    /// can't be seen.
    /// </summary>
    void OnCulling(Camera camera)
    {
        if (LiveMainCameraEffect.Instance is not { } picture || !OffsetShadowCasters.HasInstance) return;
        if (camera == picture.PerformerCamera)
        {
            hasRested = !hasRested || camera == picture.OpaqueCamera;
            if (hasRested) Draw();
        }
        if (camera == picture.OpaqueCamera && isNew) Soften();
    }

    void Draw()
    {
        commands.Clear();
        commands.SetTarget(drawn);
        commands.ClearTarget(Color.Clear);
        var records = OffsetShadowCasters.Instance.CharacterRecords;
        for (int i = 0; i < records.Count; i++)
        {
            var record = records[i];
            // Performers who are away wait far below the stage.
            if (record.HeadBone.Position.Y < CharacterPositionManager.HiddenPositionOffset.Y / 2) continue;
            foreach (var slot in record.Receivers)
                // Hair is a third of all triangles and adds nothing to a blurred shadow.
                if (slot.IsDrawn && slot.Renderer.Object.Name != "Hair")
                    commands.DrawRenderer(slot.Renderer, slot.SubMeshIndex, material, IsThrown ? null : Contact);
        }
        commands.Run();
        isNew = true;
    }

    void Soften()
    {
        commands.Clear();
        commands.RentTexture(Back, size, size, TextureFormat.Rg8);
        commands.FullScreen(drawn, Back, across, 2);
        commands.FullScreen(Back, map, down, 2);
        commands.Run();
        isNew = false;
    }
}
