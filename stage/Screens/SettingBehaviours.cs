namespace DALU2.Live
{
    /// <summary>Answers with the setting of a layer: its own, another one's, or one that is chosen in this frame.</summary>
    public abstract class SettingBehaviour<T> : TimelineTarget where T : LayerSetting
    {
        /// <summary>None leaves the layer empty.</summary>
        public abstract T? GetSetting();
    }

    /// <summary>Hands out what it was given.</summary>
    public abstract class SettingState<T> : SettingBehaviour<T> where T : LayerSetting
    {
        [Authored] T? _setting;

        public override T? GetSetting() => _setting;

        public void Set(T? setting) => _setting = setting;
    }

    /// <summary>Lets a state elsewhere hand out the setting that is kept here.</summary>
    [Runs(Late = LateOrder.LayerSettings)]
    public abstract class SettingSource<T> : Component where T : LayerSetting, new()
    {
        [Authored] SettingState<T>? _target;
        [Authored] T _setting = new();

        protected override void OnLateUpdate()
        {
            if (_target != null) _target.Set(_setting);
        }
    }

    public sealed class TextureMovieSettingState : SettingState<TextureMovieSetting>;

    public sealed class UvAnimationSettingState : SettingState<UvAnimationSetting>;

    public sealed class CameraScreenSettingState : SettingState<CameraScreenSetting>;

    public sealed class TextureMovieSettingSource : SettingSource<TextureMovieSetting>;

    public sealed class UvAnimationSettingSource : SettingSource<UvAnimationSetting>;

    public sealed class CameraScreenSettingSource : SettingSource<CameraScreenSetting>;
}

namespace DALU2.Live.ColorV2
{
    /// <summary>A setting for each effect that shows may ask for; none for all others.</summary>
    public abstract class MultiEffectSettingBehaviour<T> : SettingBehaviour<T> where T : LayerSetting
    {
        public sealed class SettingBehaviourWithId
        {
            [Authored] public int MultiEffectId { get; private set; }
            [Authored] public SettingBehaviour<T> Setting { get; private set; } = null!;
        }

        [Authored] List<SettingBehaviourWithId> _settingBehaviours = [];

        public override T? GetSetting()
        {
            if (LiveApplication.HasInstance && LiveApplication.Instance.CurrentPlaySetting is { } show)
                foreach (var behaviour in _settingBehaviours)
                    if (behaviour.MultiEffectId == show.LiveMultiEffectId) return behaviour.Setting.GetSetting();
            return null;
        }
    }

    /// <summary>One of several settings, by a number that timelines can change.</summary>
    public abstract class SwitchSettingBehaviour<T> : SettingBehaviour<T> where T : LayerSetting
    {
        [Authored] List<SettingBehaviour<T>> _settings = [];
        /// <summary>The first when there is none.</summary>
        [Authored] FloatBehaviour? _index;

        public override T? GetSetting() =>
            _settings.Count == 0 ? null : _settings[(int)Math.Clamp(_index?.Get() ?? 0, 0, _settings.Count - 1)].GetSetting();
    }

    public sealed class MultiEffectTextureMovieSettingBehaviour : MultiEffectSettingBehaviour<TextureMovieSetting>;

    public sealed class MultiEffectUvAnimationSettingBehaviour : MultiEffectSettingBehaviour<UvAnimationSetting>;

    public sealed class SwitchTextureMovieSettingBehaviour : SwitchSettingBehaviour<TextureMovieSetting>;

    public sealed class SwitchUvAnimationSettingBehaviour : SwitchSettingBehaviour<UvAnimationSetting>;
}
