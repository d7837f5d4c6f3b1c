using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>The props of a branch, in the order in which they were asked for. Those without a figure leave a gap.</summary>
/// <param name="branch">Its name.</param>
public sealed class PropManager(string branch, CharacterManager performers, CharacterPositionManager positions)
{
    readonly List<PropView?> views = [];
    readonly Dictionary<int, List<PropView?>> viewsOfPerformers = [];

    public int AllPropsCount => views.Count;

    public PropView? GetPropViewFromAll(int allPropIndex) => Get(views, allPropIndex);

    /// <param name="characterIndex">His place in the branch; props of the stage have one below 0.</param>
    public int GetPropsCount(int characterIndex) => viewsOfPerformers.GetValueOrDefault(characterIndex)?.Count ?? 0;

    public PropView? GetPropView(int characterIndex, int propIndex) => Get(viewsOfPerformers.GetValueOrDefault(characterIndex), propIndex);

    static PropView? Get(List<PropView?>? views, int index) => index >= 0 && index < views?.Count ? views[index] : null;

    /// <summary>Replaces all props. They stay out of sight until the branch is.</summary>
    public void Create(IReadOnlyList<ILiveMotionPropModelData?> props, Transform parent)
    {
        Clear();
        foreach (var prop in props)
        {
            var owner = prop == null ? null : performers.GetCharacterView(prop.CharacterIndex);
            string whose = owner == null ? "Stage" : $"({prop!.CharacterIndex}) {owner.Costume.CharacterName}";
            var view = prop?.PropTemplate is { } template
                ? PropView.Create($"Prop ({branch} {views.Count}: {whose}, {template.File})", prop, owner, parent) : null;
            views.Add(view);
            if (prop == null) continue;
            if (!viewsOfPerformers.TryGetValue(prop.CharacterIndex, out var his)) viewsOfPerformers[prop.CharacterIndex] = his = [];
            his.Add(view);
        }
        SwitchProps(false);
    }

    public void Clear()
    {
        foreach (var view in views) view?.Object.Destroy();
        views.Clear();
        viewsOfPerformers.Clear();
    }

    public void SwitchProps(bool isActive)
    {
        foreach (var view in views)
        {
            if (view == null) continue;
            view.Rig.IsPaused = !isActive;
            if (isActive) view.Rig.Reset(); else view.Hide();
        }
        SetSpringSpeed(1);
    }

    public void SetSpringSpeed(float speed)
    {
        foreach (var view in views)
            if (view != null) view.Rig.Speed = speed;
    }

    public void Pause(bool isPaused)
    {
        foreach (var view in views)
            if (view != null) view.Rig.IsPaused = isPaused;
    }

    public void RemoveRootPositionMovementOneFrame()
    {
        foreach (var view in views) view?.Rig.RemoveRootPositionMovementOneFrame();
    }

    public void WarmupSpring(bool resetToAnimation, int updateDynamicsIterationCount)
    {
        foreach (var view in views) view?.Rig.WarmUp(resetToAnimation, updateDynamicsIterationCount);
    }

    /// <summary>After the performers have their places.</summary>
    public void UpdateProps()
    {
        // Others may go along with what a hand carries.
        foreach (var view in views)
            if (view is { Bone: { } bone }) view.Follow(bone, GetScale(view));
        foreach (var view in views)
        {
            if (view == null) continue;
            if (view.Setting is { Hidden: true }) view.Hide();
            else if (view.Bone == null)
            {
                var place = view.GetNormalPropPosition();
                view.Place(place, GetPosition(view, place), GetScale(view));
            }
        }
    }

    float GetScale(PropView view)
    {
        float owners = view.Owner?.CurrentBodyScale ?? 1;
        if (view.Setting is not { } setting) return owners;
        float total = 0, scales = 0;
        for (int i = 0; i < Math.Min(setting.ScaleCharacterWeights.Length, performers.CharactersCount); i++)
        {
            total += setting.ScaleCharacterWeights[i];
            scales += setting.ScaleCharacterWeights[i] * (performers.GetCharacterView(i)?.CurrentBodyScale ?? 1);
        }
        if (setting.ScaleCharacterWeights.Length > 0) owners = total <= .001f ? 1 : 1 + Math.Min(total, 1) * (scales / total - 1);
        return 1 + (owners - 1) * Math.Clamp(setting.ScaleWeight, 0, 1);
    }

    /// <param name="place">Where the prop is in the dance.</param>
    Vector3 GetPosition(PropView view, Vector3 place)
    {
        if (view.Setting is not { } setting)
            return view.Owner == null ? place : positions.ApplyActualPivotPosition(place, view.Model.CharacterIndex);
        return setting.PositionOffset + setting.PivotType switch
        {
            PropSetting.PivotTypeEnum.Character => setting.FollowPerformers(place, positions, view.Model.CharacterIndex),
            // One that itself goes with a prop can't lead: that could go round in a circle.
            PropSetting.PivotTypeEnum.Prop when GetPropViewFromAll(setting.PivotPropIndex) is { } pivot && pivot != view
                && pivot.Setting?.PivotType == PropSetting.PivotTypeEnum.Character => FollowProp(pivot, setting, place),
            _ => place,
        };
    }

    /// <summary>Where a point comes to lie that goes along with a prop.</summary>
    public Vector3 FollowProp(PropView pivot, FollowSetting how, Vector3 place)
    {
        if (pivot is { Bone: not null, Setting: not { Hidden: true } })
        {
            // A hand carries it: it is where it is seen, whatever its own setting says.
            var held = pivot.GetPositionRoot().Position;
            return how.FollowProp(place, positions.ToNormalPosition(held, pivot.Model.CharacterIndex), held, GetScale(pivot));
        }
        var normal = pivot.GetNormalPropPosition();
        return how.FollowProp(place, normal, GetPosition(pivot, normal), GetScale(pivot));
    }
}
