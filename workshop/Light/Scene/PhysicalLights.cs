/*
 * Writes lights, ambient light and projected pictures as global shader values. PhysicalLight works
 * out the colour, and NumberedLight adds names that end in a number; the direct and the point
 * light write under those in each late update and darken their colour when disabled.
 * PBRSceneLighting and ProjectionMapSettings stand apart from them and write their own sets of
 * values. Enabled components that write the same names, such as two direct lights with one number,
 * overwrite each other.
 */
namespace Tavit;

/// <summary>A light for physically based shaders. It has the values of the scene's lamp on its object, or its own.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public abstract class PhysicalLight : Component
{
    [Authored] public bool useLightComponent = true;
    [Authored] public Color color = Color.White;
    [Authored] public float intensity = 1;

    /// <summary>
    /// Null when the lamp is not wanted or not there; in both cases the component's own values are
    /// used.
    /// </summary>
    private protected SceneLight? Lamp => useLightComponent ? Object.Get<SceneLight>() : null;

    public Color ComputeLightColor() => Lamp is { } lamp ? lamp.Color.Times(lamp.Intensity) : color.Times(intensity);
}

/// <summary>
/// One of a few that all shaders know by their numbers. Its names are those of the <see cref="SceneLightToShaderController"/>, so a scene has the
/// one or the other.
/// </summary>
public abstract class NumberedLight : PhysicalLight
{
    [Authored] public int lightNumber = 1;

    (PropertyId, PropertyId) names;
    int namedFor = -1;

    /// <summary>Its own names for a place and a colour; made again when its number changes.</summary>
    private protected (PropertyId Place, PropertyId Color) Names(string place, string color)
    {
        // Text is built only when the number has changed: _LightDir and 2 give _LightDir2. The
        // cache is keyed by the number alone, so each class must pass the same two texts every
        // time.
        if (namedFor != lightNumber) (namedFor, names) = (lightNumber, ($"{place}{lightNumber}", $"{color}{lightNumber}"));
        return names;
    }
}

public sealed class PBRDirectLight : NumberedLight
{
    (PropertyId Direction, PropertyId Color) Own => Names("_LightDir", "_LightColor");

    protected override void OnLateUpdate()
    {
        // The sign is turned: the value passed on points back towards the light.
        Shader.Globals.Set(Own.Direction, new Vector4(-Transform.Forward, 0));
        Shader.Globals.Set(Own.Color, ComputeLightColor());
    }

    /// <summary>
    /// Global values outlast the component, so without this the light would go on shining.
    /// </summary>
    protected override void OnDisabled() => Shader.Globals.Set(Own.Color, Color.Black);
}

public sealed class PBRPointLight : NumberedLight
{
    [Authored] public float range = 10, areaLightRadius;

    (PropertyId Place, PropertyId Color) Own => Names("_PointLightPos", "_PointLightColor");

    protected override void OnLateUpdate()
    {
        (intensity, areaLightRadius) = (MathF.Max(intensity, 0), MathF.Max(areaLightRadius, 0));
        // The floor keeps the division below finite: a reach of .001 gives about 1,000,000, a
        // reach of 10 gives .01.
        float reach = MathF.Max(Lamp?.Range ?? range, .001f);
        Shader.Globals.Set(Own.Place, new Vector4(Transform.Position, 1 / (reach * reach)));
        // Alpha carries the area radius here, not opacity.
        Shader.Globals.Set(Own.Color, ComputeLightColor() with { A = areaLightRadius });
    }

    protected override void OnDisabled() => Shader.Globals.Set(Own.Color, Color.Clear);
}

/// <summary>The light that comes from all around.</summary>
public sealed class PBRSceneLighting : Component
{
    public sealed class EnvironmentLighting
    {
        /// <summary>
        /// The numbers go to the shader as they are, through _IndirectDiffuseStyle, so changing
        /// them changes what it receives.
        /// </summary>
        public enum AmbientType { IrradianceMap = 0, Tricolor = 1, SingleColor = 2 }

        [Authored] public AmbientType ambientType;
        [Authored] public Color skyColor, horizonColor, groundColor;
        [Authored] public Texture? irradianceMap, environmentMap;
        [Authored] public float irradianceIntensity, environmentIntensity;
        [Authored] public int environmentMipMapCount;
    }

    [Authored] public bool applyEveryFrame = true;
    [Authored] public float intensity = 1;
    [Authored] EnvironmentLighting environment = new();
    [Authored] Texture? brdfSpecularLookupTexture;

    /// <summary>
    /// Keeps the environment as well as writing it. ApplyEnvironment alone only writes, so with
    /// applyEveryFrame the next update puts the kept one back.
    /// </summary>
    public void SetEnvironment(EnvironmentLighting inEnvironment) => ApplyEnvironment(environment = inEnvironment);

    protected override void OnStarted() => Apply();

    protected override void OnUpdate()
    {
        if (applyEveryFrame) Apply();
    }

    void Apply()
    {
        Shader.Globals.Set("_SpecularBRDFMap", brdfSpecularLookupTexture);
        ApplyEnvironment(environment);
    }

    public void ApplyEnvironment(EnvironmentLighting inEnvironment)
    {
        var values = Shader.Globals;
        values.Set("_IndirectDiffuseStyle", (int)inEnvironment.ambientType);
        values.Set("_AmbientSkyColor", Lit(inEnvironment.skyColor));
        values.Set("_AmbientHorizonColor", Lit(inEnvironment.horizonColor));
        values.Set("_AmbientGroundColor", Lit(inEnvironment.groundColor));
        values.Set("_IrradianceMap", inEnvironment.irradianceMap);
        values.Set("_IrradianceIntensity", inEnvironment.irradianceIntensity * intensity);
        values.Set("_EnvironmentMap", inEnvironment.environmentMap);
        values.Set("_EnvironmentIntensity", inEnvironment.environmentIntensity * intensity);
        values.Set("_EnvironmentDetailScale", (float)Math.Max(inEnvironment.environmentMipMapCount, 1));
    }

    Color Lit(Color color) => color.Times(intensity);
}

/// <summary>Two pictures that are thrown onto the stage and sway.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class ProjectionMapSettings : Component
{
    /// <summary>How one of them lies, and how it swings between two angles.</summary>
    public sealed class ProjectionMap
    {
        [Authored] public Texture? texture;
        [Authored] public Vector2 offset = new(.5f);
        [Authored] public float aspectRatio = 1, scale = 1;
        /// <summary>Acceleration, lower and upper angle.</summary>
        [Authored] public Vector3 acceleration = new(.5f, -.1f, .1f);
        /// <summary>Degrees.</summary>
        [Authored] public float rotation, rotationSpeed;
        float direction = 1;

        internal void Move() => rotation = UpdateProjectionMapMovement(acceleration, rotation, ref direction, ref rotationSpeed, Time.Delta);

        internal void Write(PropertyId pictureName, PropertyId parametersName, PropertyId aspectName)
        {
            var values = Shader.Globals;
            values.Set(pictureName, texture);
            // One vector holds it all: offset in X and Y, scale in Z, rotation in W.
            values.Set(parametersName, new Vector4(offset, scale, rotation));
            // The cast comes first, so this is no whole-number division: 1920 by 1080 with an
            // aspectRatio of 2 gives about .889.
            values.Set(aspectName, (float)Screen.Area.Width / Screen.Area.Height / aspectRatio);
        }
    }

    [Authored] public bool enableProjectionMap, enableProjectionMapMovement;
    [Authored] public ProjectionMap map1 = new(), map2 = new();

    protected override void OnLateUpdate()
    {
        Shader.Globals.Set("EnableProjectionMap", enableProjectionMap ? 1 : 0);
        if (enableProjectionMapMovement)
        {
            map1.Move();
            map2.Move();
        }
        map1.Write("ProjectionMap1", "ProjectionParameters1", "AspectRatio1");
        map2.Write("ProjectionMap2", "ProjectionParameters2", "AspectRatio2");
    }

    /// <summary>Speeds up towards an end, stops there, and comes back.</summary>
    public static float UpdateProjectionMapMovement(Vector3 movement, float rotation, ref float direction, ref float speed, float seconds)
    {
        speed += movement.X * .5f * direction * seconds;
        rotation = (rotation + speed * seconds) % 360;
        // With next to no acceleration the two angles are no limits: the picture turns on at an
        // almost steady speed and wraps, 350 plus 20 giving 10.
        if (MathF.Abs(movement.X) <= .001f) return rotation;
        // At an end the speed drops to 0 and the direction turns, so the next call starts back
        // from rest. With the default acceleration and angles, a speed of .5 and .1 seconds, a
        // rotation of .08 goes to .1325, is clamped to .1, and the direction changes from 1 to -1.
        if (rotation >= movement.Z || rotation <= movement.Y) (direction, speed) = (-direction, 0);
        return Math.Clamp(rotation, movement.Y, movement.Z);
    }
}
