using Tavit.Costumes;

namespace Tavit;

/// <summary>
/// Chooses what he looks at: the camera or a point in the scene, as nodes say that clips move, or what the stage wants. Works together
/// with the <see cref="LookAtController"/> on the same object.
/// </summary>
public sealed class AutoLookAtTargetToggle : Component, IAssembled
{
    [Authored] public Transform? cameraToggle, locatorToggle;
    /// <summary>The main camera unless set.</summary>
    [Authored] public Transform? cameraTransform;
    [Authored] public Transform? locator;
    /// <summary>How much the stage's wish counts: more than a switch, and it wins.</summary>
    [Authored] public float overrideValue;
    /// <summary>The wish's share sideways and up and down.</summary>
    [Authored] public Vector2 overrideValueXY = Vector2.One;
    [Authored] public Transform? overrideTarget;
    [Authored] public LookAtController? lookAtController;

    public Transform? ActiveTarget { get; private set; }

    /// <summary>The camera that draws into the window; when all draw into pictures, the first of them.</summary>
    internal static Transform? FindMainCamera()
    {
        Camera? main = null;
        foreach (var camera in Camera.All)
            if (main == null || camera.IsOnScreen && !main.IsOnScreen) main = camera;
        return main?.Transform;
    }

    /// <summary>Finds the nodes by name.</summary>
    /// <returns>False, with nothing changed, when one is missing.</returns>
    public bool AutoAssignComponents()
    {
        if (Object.FindChildByName("c_3_c_facelooktargetswitch") is not { } camera
            || Object.FindChildByName("c_3_c_facelooklocatorswitch") is not { } locatorSwitch
            || Object.FindChildByName("c_3_facelooklocator") is not { } point) return false;
        (cameraToggle, locatorToggle, locator) = (camera, locatorSwitch, point);
        cameraTransform = cameraTransform.Alive() ?? FindMainCamera();
        lookAtController = Object.Get<LookAtController>();
        return true;
    }

    void IAssembled.OnAssembled(SceneObject character)
    {
        if (!AutoAssignComponents()) Enabled = false;
    }

    protected override void OnStarted()
    {
        lookAtController = lookAtController.Alive() ?? Object.Get<LookAtController>();
        if (lookAtController == null) return;
        lookAtController.AutoTargetToggle = this;
        InitializeEyeLookBlendFunction();
    }

    /// <summary>The eyes heed the stage's wish too. Needed again after they were initialised anew.</summary>
    public void InitializeEyeLookBlendFunction()
    {
        if (lookAtController?.Object.Get<EyeLookNew>()?.AnimationEyeLookProvider is not { } provider) return;
        provider.AutoLookAtBlendFunction = () => MathF.Max(overrideValue, EyeLookAnimation.GetToggleBlend(cameraToggle, locatorToggle));
        provider.AutoLookAtBlendFunctionXY = () => Vector2.Lerp(Vector2.One, overrideValueXY, Math.Clamp(overrideValue, 0, 1));
    }

    /// <param name="oldTarget">Stays while there are no switches.</param>
    public Transform? ComputeCurrentTarget(Transform? oldTarget)
    {
        if (cameraToggle == null || locatorToggle == null || locator.Alive() == null || lookAtController == null) return oldTarget;
        cameraTransform = cameraTransform.Alive() ?? FindMainCamera();
        if (cameraTransform == null) return oldTarget;
        float camera = EyeLookAnimation.GetToggle(cameraToggle), point = EyeLookAnimation.GetToggle(locatorToggle);
        ActiveTarget = point > camera ? locator : cameraTransform;
        if (overrideValue > MathF.Max(camera, point) && overrideTarget.Alive() is { } wish) ActiveTarget = wish;
        return ActiveTarget;
    }
}
