/*
 * Opens a set of older screens and changes them in two layers. Films goes to PlayAlways and gives
 * some of the screens moving pictures; Clips goes to Offer and holds the changes to be seen on top
 * of them. Between the two, Build sets what no clip here does: the colours of the panels, a light
 * map, other shadows, and a floor whose brightness is computed anew in every frame.
 */
using DALU2;

namespace Gallery;

/// <summary>
/// Screens of the older kind, on a floor of lamps that takes the shadows away where it shines. One timeline lets them show something; clips of all
/// their other tracks come one after the other.
/// </summary>
public sealed class OlderScreens : ClipsExhibit
{
    public override string About => "Older screens and their tracks, and a floor of lamps that swallows shadows.";

    /// <summary>
    /// These give Flat, Outside and Panels something to show; without them, many of the colours and
    /// brightnesses in Clips would have little to act on.
    /// </summary>
    const string Films = """
        <LiveTextureMovie on="Flat"> <Setting TextureMovieAsset="Screens/Arrows" LutMode="XYtoUV" Speed="2" /> </LiveTextureMovie>
        <LiveTextureMovie on="Outside"> <Setting TextureMovieAsset="Screens/Rings" LutMode="XYtoUV" Speed="2" LoopPeriod="2, 1" /> </LiveTextureMovie>
        <LiveTextureMovie on="Panels"> <Setting TextureMovieAsset="Screens/Dots" LutMode="XYtoUV" Speed="2" LoopPeriod="9, 6" /> </LiveTextureMovie>
        """;

    /// <summary>
    /// Each element names its kind of track, and "on" says which screen it is for. "track" sets a
    /// field of the track itself rather than of the clip: with _colorType='AdditiveColor' the same
    /// kind of clip changes the added colour.
    /// </summary>
    const string Clips = """
        <LiveScreenSetting on="Flat" Intensity="0.6" Color="80FFC0" AdditiveColor="301040" />
        <LiveScreenSetting on="Panels" Alpha="0.2" />
        <LiveColorViewBrightness on="Outside" Brightnesses="1.5" />
        <LiveColorViewColor on="Flat" Colors="FF8080" />
        <LiveColorViewColor on="Outside" track="_colorType='AdditiveColor'" Colors="303000" />
        <LiveColorViewSetting on="Outside" Intensity="2" />
        <LiveScreenBrightness on="Power" Brightnesses="0.1" />
        <LiveCameraScreenSetting on="Camera" CameraSourceType="MainCamera" IsLightMapEnabled="true" LightMapBlendRate="0.3">
          <Camera Scale="1.5" />
        </LiveCameraScreenSetting>
        <LiveUvAnimationTexture on="Camera"> <Setting Texture="Screens/Titles/15" Rotation="20" Scale="0.8, 0.8" AngularVelocity="30" /> </LiveUvAnimationTexture>
        <LiveUvAnimationTexture on="Floor"> <Setting Texture="live_select/square1/live_select_square1_17" /> </LiveUvAnimationTexture>
        <LiveTextureMovie on="Camera"> <Setting TextureMovieAsset="Screens/Checks" LutMode="XYtoUV" CellScale="2, 2" CellRotation="30" /> </LiveTextureMovie>
        <LiveOutsideScreenColor on="Outside" Index="1">
          <FadeColorSetting PositionX="0.5" PositionY="0.6" RangeX="0.3" RangeY="0.3" AdditiveColor="FF4FA0" />
        </LiveOutsideScreenColor>
        <LiveStudioStagePanelSetting on="Panels" Alpha="0.3" SpecularColor="FFFFFF" SpecularPower="2" />
        """;

    public override async Task Build()
    {
        var screens = await ScreenKinds.Open("Live/OlderScreens");
        screens.Find<LiveStudioStagePanelColorView>()!.SetColorGrid([Color.Parse("FFB43C"), Color.Parse("5C8CFF"), Color.Parse("141A5C")]);
        PlayAlways(Films);
        // A lamp shines on the walls.
        LiveShaderSettingManager.Instance.LightMap = Resources.Load<Texture>("Stage/Sun");
        Resources.Load<Template>("Live/SoftShadows")!.Instantiate();
        // The SoftShadows just instantiated are to be seen without the FloorShadow. One has to be
        // in the scene, or this line throws.
        Scene.FindAnywhere<FloorShadow>()!.Enabled = false;
        var floor = screens.Find<LiveFloorScreen>()!;
        LiveStageObjectManager.Instance.Add(floor);
        var power = screens.Find<LiveScreenColorView>()!;
        // The wave runs between 0 and 1 and takes about 3.1 seconds. The other view's brightness
        // is read in each frame, so a clip that changes it dims the floor too: at 0.1 the floor
        // swings between 0 and 0.1.
        EachFrame(() => floor.Brightness = power.Brightness * (.5f + .5f * MathF.Sin((float)Time.Now * 2)));
        Offer(Clips);
    }
}
