namespace Gallery;

/// <summary>What clips do to screens of every kind, and to the cameras whose pictures those show.</summary>
public sealed class ScreenClips : ClipsExhibit
{
    public override string About => "Clips of screens, and of the cameras behind them.";

    const string Clips = """
        <OutsideScreenColor on="Dome"> <FadeColorSetting PositionX="0.5" PositionY="0.6" RangeX="0.3" RangeY="0.3" AdditiveColor="FFE86A" /> </OutsideScreenColor>
        <StudioStagePanelSetting on="Panels" Alpha="0.4" SpecularColor="FFFFFF" SpecularPower="2" />
        <ScreenLayout on="Opaque" Scale="2, 2" Rotation="20" Position="0.1, 0" />
        <ScreenSetting on="Mirror" GridDivision="8" />
        <Float on="Number" _value="1" />
        <Material on="Opaque" Material="Stage/Materials/Poster" />
        <Rotation on="Blocks" Rotation="0, 60, 0" />
        <Transform on="Portrait" LocalPosition="2.6, 2.3, 1" LocalRotation="0, 0, 20" LocalScale="1.8, 1.0, 1" />
        <SpotLightShadowSource on="lamp" OverrideCameraSetting="true" FieldOfView="20" EnableBlur="true" />
        <LiveSubCameraEffect on="Side" OverrideBackgroundColor="true" BackgroundColor="FFB43C" />
        <LiveGrabPass on="Grab" Enabled="false" />
        """;

    public override async Task Build()
    {
        await ScreenKinds.Open("Live/ScreenKinds");
        Offer(Clips);
    }
}
