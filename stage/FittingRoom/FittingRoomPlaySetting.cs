namespace DALU2;

/// <summary>The performer in the fitting room, and how he moves there.</summary>
public interface IFittingRoomPlaySetting
{
    ILiveCharacterModelData LiveCharacter { get; }

    IFittingRoomMotion FittingRoomMotion { get; }
}

/// <summary>A greeting, and a pose that begins, goes on and ends.</summary>
public interface IFittingRoomMotion
{
    AnimationClip GreetingAnimationClip { get; }

    AnimationClip PoseStartAnimationClip { get; }

    AnimationClip PoseLoopAnimationClip { get; }

    AnimationClip RestAnimationClip { get; }
}

/// <summary>A choice of records that ship with the game. It keeps what it has loaded until it is disposed.</summary>
public sealed class FittingRoomPlaySetting : IFittingRoomPlaySetting, IFittingRoomMotion, IDisposable
{
    readonly AddressResourceLoader assets = new();

    public ILiveCharacterModelData LiveCharacter { get; private set; } = null!;

    public IFittingRoomMotion FittingRoomMotion => this;

    public AnimationClip GreetingAnimationClip { get; private set; } = null!;

    public AnimationClip PoseStartAnimationClip { get; private set; } = null!;

    public AnimationClip PoseLoopAnimationClip { get; private set; } = null!;

    public AnimationClip RestAnimationClip { get; private set; } = null!;

    /// <exception cref="FileNotFoundException">Something that the records name isn't there.</exception>
    public static async Task<FittingRoomPlaySetting> LoadAsync(FittingRoomPlaySettingAsset choice)
    {
        var setting = new FittingRoomPlaySetting();
        var (performer, motion) = (choice.LiveCharacterAsset, choice.FittingRoomMotionAsset);
        try
        {
            var costume = await setting.assets.LoadAsync<LiveCostumeSet>(LiveMockActivator.FindCostume(performer));
            setting.LiveCharacter = new LiveCharacterModel(performer.Id, performer.CharacterId, costume);
            setting.GreetingAnimationClip = await setting.assets.LoadAsync<AnimationClip>(motion.Greeting);
            setting.PoseStartAnimationClip = await setting.assets.LoadAsync<AnimationClip>(motion.PoseStart);
            setting.PoseLoopAnimationClip = await setting.assets.LoadAsync<AnimationClip>(motion.PoseLoop);
            setting.RestAnimationClip = await setting.assets.LoadAsync<AnimationClip>(motion.Rest);
            return setting;
        }
        catch
        {
            setting.Dispose();
            throw;
        }
    }

    public void Dispose() => assets.Dispose();
}
