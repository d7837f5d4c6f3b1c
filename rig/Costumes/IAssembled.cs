namespace Tavit.Costumes;

/// <summary>A component that needs other parts of its character: a body is made without head and hair.</summary>
public interface IAssembled
{
    /// <summary>Called once for all, from the root downwards, when head, body and hair have become one tree in the bind pose.</summary>
    void OnAssembled(SceneObject character);
}
