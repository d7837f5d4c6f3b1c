namespace DALU2.Live.LightObject;

/// <summary>Where one of a lamp's thin beams begins, and where it points.</summary>
public readonly record struct SubBeamInfo(Vector3 BottomWorldPosition, Vector3 WorldDirection);

/// <summary>How a lamp's beam looks, from its own place along its forward axis. It may be split into several thin ones.</summary>
public sealed class LightObjectBeamView : LightPart
{
    public enum ShaderType { Additive = 0, Transparent = 1 }

    /// <summary>Which of the thin beams stays on the axis.</summary>
    public enum SubBeamPivotType { Head = 0, Center = 1, Tail = 2 }

    public enum SubBeamSpreadTypeEnum { Normal = 0, Legacy = 10 }

    /// <summary>Its beginning lies in the plane of the lamp's face.</summary>
    [Authored] bool _isObliqueToSource;
    /// <summary>"Legacy" fans along the axes of the lamp, not of the beam.</summary>
    [Authored] SubBeamSpreadTypeEnum _subBeamSpreadType;

    [Authored] public ShaderType Type { get; set; }
    /// <summary>With its atlas, as in "EffectAtlas/Beam".</summary>
    [Authored, SpriteName] public string SpriteName { get; set; } = "";
    [Authored] public float Distance { get; set; }
    /// <summary>Widths: top is far away, bottom at the lamp.</summary>
    [Authored] public float TopScale { get; set; }
    [Authored] public float BottomScale { get; set; }
    [Authored] public float BottomBendScale { get; set; }
    [Authored] public float BottomBendUVRate { get; set; }
    [Authored] public bool HiddenAtFrontView { get; set; }
    [Authored] public bool SoftBoundary { get; set; }
    [Authored] public bool ForceUseSubBeamSettings { get; set; }
    [Authored] public int SubBeamCount { get; set; }
    /// <summary>Degrees between neighbours.</summary>
    [Authored] public float SubBeamAngle { get; set; }
    [Authored] public SubBeamPivotType SubBeamPivot { get; set; }
    [Authored] public bool IsSubBeamColorEnabled { get; set; }
    [Authored] public List<Color> SubBeamColors { get; set; } = [];
    [Authored] public float SubBeamBottomDistance { get; set; }
    [Authored] public float SubBeamRotationAngle { get; set; }
    /// <summary>The parts of a split beam stand round its axis, not side by side.</summary>
    [Authored] public bool IsSubBeamConeSpread { get; set; }
    [Authored] public float SubBeamConeSpreadAngle { get; set; }
    [Authored] public float UVScale { get; set; } = 1;
    [Authored] public float UVOffset { get; set; }
    /// <summary>Far away it stays so wide, and gets darker instead. Below a half there is no such limit.</summary>
    [Authored] public float MinWidthInPixels { get; set; }

    public Transform? SourceTransform { get; set; }

    public bool IsObliqueToSource => _isObliqueToSource;

    bool IsSplit => ForceUseSubBeamSettings || SubBeamCount > 1;

    /// <summary>The colour of one of its beams: those beyond the list have its last one. Whatever tints the lamp tints them all.</summary>
    public Color ColorOf(int subBeam) => IsSplit && IsSubBeamColorEnabled && SubBeamColors.Count > 0 && ColorObject is { } own
        ? own.Filter(SubBeamColors[Math.Min(subBeam, SubBeamColors.Count - 1)]) : GetGammaColorWithoutMultiplier();

    public float GetSubBeamIndexRate(int index) => SubBeamPivot switch
    {
        SubBeamPivotType.Tail => index,
        SubBeamPivotType.Head => index - SubBeamCount + 1,
        _ => index - (SubBeamCount - 1) / 2f,
    };

    /// <summary>Appends all beams that leave the lamp; one that isn't split is one of them.</summary>
    public void GetBeams(LightObjectView lamp, List<SubBeamInfo> beams)
    {
        if (IsSplit) GetSubBeamInfos(lamp, beams);
        else beams.Add(new(Transform.Position, Transform.Forward));
    }

    public void GetSubBeamInfos(LightObjectView lamp, List<SubBeamInfo> beams)
    {
        Vector3 place = Transform.Position, forward = Transform.Forward;
        if (IsSubBeamConeSpread)
        {
            for (int i = 0; i < SubBeamCount; i++)
            {
                var turn = Transform.Rotation * Turn.About(Vector3.UnitZ, GetSubBeamIndexRate(i) * SubBeamAngle + SubBeamRotationAngle);
                beams.Add(new(place - Vector3.Transform(Vector3.UnitY, turn) * SubBeamBottomDistance,
                    Vector3.Transform(Vector3.UnitZ, turn * Turn.About(Vector3.UnitX, SubBeamConeSpreadAngle))));
            }
            return;
        }
        var axes = _subBeamSpreadType == SubBeamSpreadTypeEnum.Legacy ? lamp.Transform : Transform;
        var fan = Turn.About(forward, SubBeamRotationAngle);
        Vector3 axis = Vector3.Transform(-axes.Up, fan), side = Vector3.Transform(axes.Right, fan);
        for (int i = 0; i < SubBeamCount; i++)
        {
            float rate = GetSubBeamIndexRate(i);
            beams.Add(new(place - side * (rate * .5f * SubBeamBottomDistance), Vector3.Transform(forward, Turn.About(axis, rate * SubBeamAngle))));
        }
    }
}

/// <summary>Tells a material of dust where a lamp's beam is, so that it glitters in there only.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class BeamLitParticleView : Component
{
    static readonly PropertyId BottomPosition = "_BeamBottomPosition", BeamForward = "_BeamForward", Distance = "_BeamDistance",
        BottomScale = "_BeamBottomScale", TopScale = "_BeamTopScale", DistanceSoftness = "_BeamDistanceSoftness", EdgeSoftness = "_BeamEdgeSoftness",
        BeamColor = "_BeamColor";

    [Authored] MaterialPropertySetter? _materialPropertySetter;
    [Authored] LightObjectView? _lightObjectView;
    [Authored] float _beamWidthRate = .5f, _beamDistanceSoftness = .1f, _beamEdgeSoftness = .1f;

    protected override void OnLateUpdate()
    {
        if (_materialPropertySetter is not { } setter || _lightObjectView?.BeamView is not { } beam) return;
        setter.SetVector(BottomPosition, new(beam.Transform.Position, 0));
        setter.SetVector(BeamForward, new(beam.Transform.Forward, 0));
        setter.SetFloat(Distance, beam.Distance);
        setter.SetFloat(BottomScale, _beamWidthRate * beam.BottomScale);
        setter.SetFloat(TopScale, _beamWidthRate * beam.TopScale);
        setter.SetFloat(DistanceSoftness, _beamDistanceSoftness);
        setter.SetFloat(EdgeSoftness, _beamEdgeSoftness);
        setter.SetColor(BeamColor, Color.FromVector(beam.GetGammaColorWithoutMultiplier().Vector * beam.GetGammaColorMultiplier()));
    }
}
