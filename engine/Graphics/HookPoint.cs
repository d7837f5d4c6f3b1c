namespace Engine;

/// <summary>Moments of a camera's picture at which recorded commands run, in their order.</summary>
public enum HookPoint { BeforeOpaque, AfterOpaque, BeforeTransparent, AfterTransparent, BeforeImageEffects, AfterEverything }

/// <summary>What a camera removes from its target before it draws.</summary>
public enum ClearMode { ColorAndDepth, Depth, Nothing }
