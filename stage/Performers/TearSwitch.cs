namespace DALU2.Live.Character;

/// <summary>Lets a performer cry as far as his motion says: his eyes fill, then one drop after another runs down.</summary>
[Runs(Late = LateOrder.BlendShapes)]
public sealed class TearSwitch : Component
{
    const string Node = "C_3_C_TearSwitch";
    const float SwitchedOn = .01f, SecondsOfDrop = 4.5f;

    /// <summary>Whom it makes cry.</summary>
    [Authored] NamidaView _tears = null!;

    float drops;

    protected override void OnLateUpdate()
    {
        var performer = LiveCharacterManager.Instance.GetCharacterView(_tears.CharacterIndex);
        float amount = (performer?.GetBodyTransform(Node)?.LocalPosition.X ?? 0) / SwitchedOn;
        _tears.Enabled = amount > .01f;
        if (!_tears.Enabled) drops = 0;
        if (!_tears.Enabled || performer!.CharacterRoot.Object.Get<NamidaController>() is not { namidaMaterial: { } usual } tears) return;
        float running = Math.Clamp(amount * 2 - 1, 0, 1);
        if (running > 0) drops += Time.Delta / SecondsOfDrop;
        tears._Drop_Slide = drops;
        tears._Drop_Opacity = usual.GetFloat("_Drop_Opacity") * running;
        tears._Puddle_Opacity = usual.GetFloat("_Puddle_Opacity") * Math.Clamp(amount * 2, 0, 1);
    }
}
