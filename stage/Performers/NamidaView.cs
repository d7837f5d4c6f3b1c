namespace DALU2.Live.Character;

/// <summary>Gives a performer tears, as soon as he is there. They are seen while it is enabled.</summary>
[Runs(Late = LateOrder.Rig)]
public sealed class NamidaView : Component
{
    /// <summary>Among all performers of the show.</summary>
    [Authored] public int CharacterIndex { get; set; }

    NamidaController? tears;

    protected override void OnEnabled() => Show(true);

    protected override void OnDisabled() => Show(false);

    protected override void OnDestroyed() => tears.Alive()?.Destroy();

    protected override void OnLateUpdate()
    {
        if (tears.Alive() != null || LiveCharacterManager.Instance.GetCharacterView(CharacterIndex)?.CharacterRoot.Object is not { } figure) return;
        if (figure.Get<NamidaMaterialHolder>()?.namidaMaterial is not { } material) return;
        tears = figure.Get<NamidaController>();
        if (tears == null) tears = NamidaController.BuildNamidaControllerAndFaceObjects(figure, material);
        else tears.namidaMaterial = material;
        Show(true);
    }

    void Show(bool isSeen)
    {
        if (tears.Alive() != null) tears!.areNamidaRenderersActive = isSeen;
    }
}
