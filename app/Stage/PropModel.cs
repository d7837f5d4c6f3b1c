namespace Vemlo;

/// <summary>Something the instructor trains or talks with. Its own motion moves it.</summary>
public sealed class PropModel(Prop prop) : RowAssets<Template>(prop.AssetAddress!), ILiveMotionPropModelData
{
    public Prop Prop => prop;

    public int CharacterIndex => 0;

    public Template? PropTemplate => this[0];

    public string ParentBoneName => "";
}
