namespace Tavit;

/// <summary>Marks an object whose axes limit a spring bone's angles; it is never the bone's tail.</summary>
public sealed class SpringBonePivot : Component;

/// <summary>Marks an object that only the set-up of springs needs.</summary>
public sealed class DynamicsNull : Component;

/// <summary>Marks an object for the tools that set springs up; nothing else heeds it.</summary>
public sealed class SpringBoneEditorToken : Component;
