using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// Puts a branch's performers where the dance wants them, though they are taller or smaller than those for whom it was made. Distances
/// from a pivot grow with them; the pivot itself stays.
/// </summary>
public sealed class CharacterPositionManager(CharacterManager performers, Director? director)
{
    const float UsualAspect = 16 / 9f;

    /// <summary>Far below the stage.</summary>
    public static readonly Vector3 HiddenPositionOffset = new(0, -750, 0);

    readonly List<(CharacterPositionTimelineClip Clip, int Start, int End)> clips = [];
    readonly List<Place> places = [];
    string? fault, lastFault;

    /// <summary>One performer at a moment of the dance.</summary>
    internal sealed class Place
    {
        public CharacterPositionSetting? Setting;
        /// <summary>As the dance has them, for a man of the usual size.</summary>
        public Vector3 Root, Wanted, Weight;
        public float Scale;
        public Vector3 Pivot, Movement, Offset;
        public bool IsKnown;

        public Place() { }

        public Place(Vector3 hips, float floor, float scale) => Set(hips, floor, scale);

        public void Set(Vector3 hips, float floor, float scale) => (Root, Scale) = (hips with { Y = floor }, scale);

        public Vector3 Towards(Vector3 from, Vector3 to) => from + (to - from) * Weight;

        /// <summary>Where a part of his body comes to lie.</summary>
        public Vector3 ToActual(Vector3 point) => Pivot + (point - Towards(Root, Wanted)) * Scale;
    }

    /// <summary>To be called after the track has changed.</summary>
    public void UpdateClipDatas()
    {
        clips.Clear();
        if (director?.Asset?.OutputTracks.OfType<CharacterPositionTimelineTrack>().FirstOrDefault() is not { } track) return;
        foreach (var clip in track.Clips)
            clips.Add(((CharacterPositionTimelineClip)clip.Asset, LiveTimelineManager.ConvertTimeToFrame(clip.Start),
                LiveTimelineManager.ConvertTimeToFrame(clip.End)));
    }

    /// <summary>Without a clip at this frame, or while performers follow each other in a circle, every performer stays where he was.</summary>
    public void UpdateCharacterPositions(int frame)
    {
        int count = performers.CharactersCount;
        if (count == 0) return;
        (lastFault, fault) = (fault, null);
        if (FindClip(frame) is not ({ } clip, var rate))
        {
            Report("現在の時刻に対応するクリップが見つかりませんでした。");
            return;
        }
        while (places.Count < count) places.Add(new());
        for (int i = 0; i < count; i++)
        {
            float floor = LiveStageObjectManager.Instance.GetFloorHeight(i);
            if (performers.GetCharacterView(i) is { } view) places[i].Set(view.GetNormalScaleHipsPosition(), floor, view.CurrentBodyScale);
            else places[i].Set(default, floor, 1);
        }
        if (!Arrange(places, count, frame)) return;

        for (int i = 0; i < LiveCharacterManager.Instance.AllCharactersCount; i++)
            if (LiveCharacterManager.Instance.GetCharacterView(i) is { } anybody) anybody.CharacterOffset.LocalPosition = HiddenPositionOffset;
        for (int i = 0; i < count; i++)
        {
            if (performers.GetCharacterView(i) is not { } view) continue;
            places[i].Offset = view.EnablePositionOffset ? FindOffset(clip, i)?.GetPositionOffset(rate) ?? default : default;
            if (!view.Hidden) view.CharacterOffset.LocalPosition = places[i].ToActual(default) + places[i].Offset;
        }
    }

    /// <summary>Finds the pivots of the branch's performers.</summary>
    /// <returns>False while they follow each other in a circle.</returns>
    internal bool Arrange(IReadOnlyList<Place> places, int count, int frame)
    {
        var (clip, rate) = FindClip(frame);
        for (int i = 0; i < count; i++)
        {
            var place = places[i];
            (place.IsKnown, place.Setting) = (false, clip == null ? null : FindSetting(clip, i));
            if (place.Setting is { PivotType: CharacterPositionSetting.PivotTypeEnum.OtherCharacter, OtherCharacterIndex: var other }
                && (other < 0 || other >= count))
            {
                Report("Somebody's place is fastened to a performer who isn't there.");
                place.Setting = null;
            }
            (place.Wanted, place.Weight) = place.Setting == null ? (place.Root, Vector3.One)
                : (place.Setting.GetPivotPosition(rate), place.Setting.GetPivotWeight(rate));
        }
        for (int i = 0; i < count; i++)
        {
            if (!IsInCircle(places, i, count)) continue;
            Report("位置設定がループしています。");
            return false;
        }
        for (int i = 0; i < count; i++) FindPivot(places, places[i]);
        return true;
    }

    /// <summary>Once, not in every frame that it lasts.</summary>
    void Report(string message)
    {
        if (message != fault && message != lastFault) Log.Error(message);
        fault = message;
    }

    /// <summary>Where a point of the dance lies for a performer of his size.</summary>
    public Vector3 ApplyActualPivotPosition(Vector3 point, int index)
    {
        if (index >= places.Count) return point;
        var place = places[index];
        return place.Pivot + (point + place.Movement - place.Pivot) * place.Scale + place.Offset;
    }

    /// <summary>The way back: where a point of his body lies in the dance.</summary>
    public Vector3 ToNormalPosition(Vector3 point, int index)
    {
        if (index >= places.Count) return point;
        var place = places[index];
        return place.Pivot - place.Movement + (point - place.Offset - place.Pivot) / place.Scale;
    }

    /// <summary>The same for several performers, each with his share; what is missing to 1 is left to the dance.</summary>
    /// <param name="balance">Below a half small performers count more, above it tall ones, up to the factor.</param>
    public Vector3 ApplyCharacterWeightedActualPivotPosition(Vector3 point, IReadOnlyList<float> weights, float balance, float factor)
    {
        float total = 0, scales = 0;
        int count = 0;
        for (int i = 0; i < Math.Min(weights.Count, places.Count); i++)
        {
            if (weights[i] <= 0) continue;
            (total, scales, count) = (total + weights[i], scales + places[i].Scale, count + 1);
        }
        if (total <= .001f) return point;
        var sum = Vector3.Zero;
        float shares = 0;
        for (int i = 0; i < Math.Min(weights.Count, places.Count); i++)
        {
            if (weights[i] <= 0) continue;
            float share = ApplyScaleWeight(count, scales / count, places[i].Scale, total / count, weights[i], balance, factor);
            sum += ApplyActualPivotPosition(point, i) * share;
            shares += share;
        }
        return point + (sum / shares - point) * Math.Min(total, 1);
    }

    public static float ApplyScaleWeight(int count, float averageScale, float scale, float averageWeight, float weight,
        float balance, float factor)
    {
        if (count < 2 || averageWeight < .001f) return weight;
        float strength = (factor - 1) * Math.Min(MathF.Abs(balance - .5f) * 2, 1) + 1;
        return scale < averageScale == balance < .5f ? weight * strength : weight / strength;
    }

    (CharacterPositionTimelineClip? Clip, float Rate) FindClip(int frame)
    {
        foreach (var (clip, start, end) in clips)
            if (frame >= start && frame < end) return (clip, (frame - start) / (float)(end - start));
        return clips.Count > 0 && frame == clips[^1].End ? (clips[^1].Clip, 1) : default;
    }

    /// <returns>Null when he is fastened where he stands.</returns>
    CharacterPositionSetting? FindSetting(CharacterPositionTimelineClip clip, int index)
    {
        if (index >= clip.CharacterPositionSettingLists.Count) return null;
        foreach (var s in clip.CharacterPositionSettingLists[index].Settings)
        {
            if (s.PivotType == CharacterPositionSetting.PivotTypeEnum.Default) return null;
            if (CharacterCondition.Match(s.Conditions, s.ConditionLogicType, s.ReverseCondition, performers, index)) return s;
        }
        return null;
    }

    CharacterPositionOffset? FindOffset(CharacterPositionTimelineClip clip, int index)
    {
        if (index >= clip.CharacterPositionOffsetLists.Count) return null;
        foreach (var o in clip.CharacterPositionOffsetLists[index].Offsets)
            if (CharacterCondition.Match(o.Conditions, o.ConditionLogicType, o.ReverseCondition, performers, index)) return o;
        return null;
    }

    static bool IsInCircle(IReadOnlyList<Place> places, int index, int count)
    {
        for (int steps = 0; steps < count; steps++)
        {
            if (places[index].Setting is not { } setting) return false;
            if (setting.PivotType != CharacterPositionSetting.PivotTypeEnum.OtherCharacter) return false;
            index = setting.OtherCharacterIndex;
        }
        return true;
    }

    static void FindPivot(IReadOnlyList<Place> places, Place place)
    {
        if (place.IsKnown) return;
        place.IsKnown = true;
        var wanted = place.Wanted;
        switch (place.Setting?.PivotType)
        {
            case CharacterPositionSetting.PivotTypeEnum.Viewport:
                var edges = place.Setting;
                wanted = ApplyViewportEdgeWeight(wanted, edges.ViewportEdgeWeightLeft, edges.ViewportEdgeWeightRight,
                    edges.ViewportEdgeWeightBottom, edges.ViewportEdgeWeightTop);
                break;
            case CharacterPositionSetting.PivotTypeEnum.OtherCharacter:
                var other = places[place.Setting.OtherCharacterIndex];
                FindPivot(places, other);
                wanted = other.Pivot + other.Movement + (wanted - other.Pivot) * other.Scale;
                break;
        }
        place.Pivot = place.Towards(place.Root, wanted);
        place.Movement = place.Towards(default, wanted - place.Wanted);
    }

    /// <summary>Pictures that are taller or wider than usual show more beyond the usual edges; a point may go along with them.</summary>
    public static Vector3 ApplyViewportEdgeWeight(Vector3 point, float left, float right, float bottom, float top)
    {
        var camera = LiveApplication.Instance.MainCamera;
        float aspect = camera.Aspect;
        var place = camera.ToViewport(point);
        if (aspect < UsualAspect)
            place.Y += (UsualAspect / aspect - 1) / 2 * (top - bottom);
        else
            place.X += (1 - UsualAspect / aspect) / 2 * (right - left);
        return camera.ToWorld(place);
    }
}
