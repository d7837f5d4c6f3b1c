namespace DALU2.Live;

// Haze and coloured light in the depth of the stage. A clip hands its own setting on, and the effect keeps it until another clip comes: to change
// one, give the effect a new one. Small pictures do without all of them.

public abstract class SpaceEffectTrack(string clipName) : Track<LiveSpaceEffect>(clipName);

public abstract class SpaceEffectClip : TellingClip<LiveSpaceEffect>
{
    /// <summary>Its middle follows the place that the stage names for it.</summary>
    [Authored] public bool AutoAttach;

    /// <summary>What follows the place; the clip's own setting stays as it was written.</summary>
    FlareSetting? attached;

    protected abstract FlareSetting Setting { get; }

    protected abstract void Show(LiveSpaceEffect target, FlareSetting setting);

    protected sealed override void Tell(LiveSpaceEffect target, in TimelineFrame frame)
    {
        if (PictureBudget.IsSmall) return;
        var setting = Setting;
        if (AutoAttach && LiveStageObjectManager.Instance.SpaceEffectTarget is { } place)
        {
            var at = LiveSpaceEffectUtil.CalcScreenPosition(place.Position);
            setting = attached ??= Setting.Copy();
            (setting.PositionX, setting.PositionY) = (at.X, at.Y);
        }
        Show(target, setting);
    }

    /// <returns>Keywords have to follow.</returns>
    protected static bool Replace(ref bool isEnabled, ref FlareSetting setting, bool newEnabled, FlareSetting newSetting)
    {
        bool changes = isEnabled != newEnabled || setting.UseSecondColor != newSetting.UseSecondColor;
        (isEnabled, setting) = (newEnabled, newSetting);
        return changes;
    }
}

public sealed class LiveSpaceEffectFogTimelineTrack() : SpaceEffectTrack("Fog");

public sealed class LiveSpaceEffectFogTimelineClip : SpaceEffectClip
{
    [Authored] public bool IsFogEnabled;
    [Authored] public FlareSetting FogSetting = new();

    protected override FlareSetting Setting => FogSetting;

    protected override void Show(LiveSpaceEffect target, FlareSetting setting)
    {
        if (Replace(ref target.IsFogEnabled, ref target.FogSetting, IsFogEnabled, setting)) target.UpdateKeywordFog();
    }
}

public sealed class LiveSpaceEffectBackFlareTimelineTrack() : SpaceEffectTrack("Back Flare");

public sealed class LiveSpaceEffectBackFlareTimelineClip : SpaceEffectClip
{
    [Authored] public bool IsBackFlareEnabled;
    [Authored] public FlareSetting BackFlareSetting = new();

    protected override FlareSetting Setting => BackFlareSetting;

    protected override void Show(LiveSpaceEffect target, FlareSetting setting)
    {
        if (Replace(ref target.IsBackFlareEnabled, ref target.BackFlareSetting, IsBackFlareEnabled, setting)) target.UpdateKeywordBackFlare();
    }
}

public sealed class LiveSpaceEffectScreenEffectTimelineTrack() : SpaceEffectTrack("Screen");

public sealed class LiveSpaceEffectScreenEffectTimelineClip : SpaceEffectClip
{
    [Authored] public bool IsScreenEffectEnabled;
    [Authored] public FlareSetting ScreenEffectFlareSetting = new();

    protected override FlareSetting Setting => ScreenEffectFlareSetting;

    protected override void Show(LiveSpaceEffect target, FlareSetting setting)
    {
        if (Replace(ref target.IsScreenEffectEnabled, ref target.ScreenEffectFlareSetting, IsScreenEffectEnabled, setting)) target.UpdateKeywordScreenEffect();
    }
}

public sealed class LiveSpaceEffectOverlayTimelineTrack() : SpaceEffectTrack("Overlay");

public sealed class LiveSpaceEffectOverlayTimelineClip : SpaceEffectClip
{
    [Authored] public bool IsOverlayEnabled;
    [Authored] public FlareSetting OverlaySetting = new();

    protected override FlareSetting Setting => OverlaySetting;

    protected override void Show(LiveSpaceEffect target, FlareSetting setting)
    {
        if (Replace(ref target.IsOverlayEnabled, ref target.OverlaySetting, IsOverlayEnabled, setting)) target.UpdateKeywordOverlay();
    }
}

public sealed class LiveSpaceEffectHeightFogTimelineTrack() : Track<LiveSpaceEffect>("HeightFog");

public sealed class LiveSpaceEffectHeightFogTimelineClip : TellingClip<LiveSpaceEffect>
{
    [Authored] public bool IsHeightFogEnabled;
    [Authored] public HeightFogSettingType HeightFogSetting = new();

    protected override void Tell(LiveSpaceEffect target, in TimelineFrame frame)
    {
        if (PictureBudget.IsSmall) return;
        bool changes = target.IsHeightFogEnabled != IsHeightFogEnabled || target.RequiresHeightFogKeywordUpdate(HeightFogSetting);
        (target.IsHeightFogEnabled, target.HeightFogSetting) = (IsHeightFogEnabled, HeightFogSetting);
        if (changes) target.UpdateKeywordHeightFog();
    }
}
