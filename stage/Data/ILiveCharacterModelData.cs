namespace DALU2;

/// <summary>What the stage needs to make a performer.</summary>
public interface ILiveCharacterModelData
{
    int Id { get; }

    int CharacterId { get; }

    LiveCostumeSet? CostumeSet { get; }

    /// <summary>Puts his figure together below a parent, in the bind pose; null, after a line in the log, when something important is missing.</summary>
    SceneObject? CreateFigure(Transform parent) => CostumeSet?.CreateFigure(parent);
}

/// <summary>What the stage needs to make a prop that a motion moves.</summary>
public interface ILiveMotionPropModelData
{
    /// <summary>The performer who holds it; below 0 it belongs to the stage.</summary>
    int CharacterIndex { get; }

    /// <summary>Without one the prop's place stays empty.</summary>
    Template? PropTemplate { get; }

    /// <summary>The performer's bone that carries it; empty when its motion moves it freely.</summary>
    string ParentBoneName { get; }
}
