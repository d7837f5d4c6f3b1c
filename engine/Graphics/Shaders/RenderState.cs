using Silk.NET.OpenGL;

namespace Engine;

// How a pass meets what is already in the picture. Materials may hold the numbers, so they never change.

public enum Blend
{
    Zero = 0, One = 1, DestinationColor = 2, SourceColor = 3, OneMinusDestinationColor = 4, SourceAlpha = 5, OneMinusSourceColor = 6,
    DestinationAlpha = 7, OneMinusDestinationAlpha = 8, OneMinusSourceAlpha = 10,
}

public enum BlendOperation { Add = 0, Subtract = 1, ReverseSubtract = 2, Min = 3, Max = 4 }

/// <summary>Which of two depths or marks lets a pixel through.</summary>
public enum Compare { Off = 0, Never = 1, Less = 2, Equal = 3, LessEqual = 4, Greater = 5, NotEqual = 6, GreaterEqual = 7, Always = 8 }

/// <summary>Which side of a surface stays hidden.</summary>
public enum Cull { Off = 0, Front = 1, Back = 2 }

public enum StencilAction
{
    Keep = 0, Zero = 1, Replace = 2, Increment = 3, Decrement = 4, Invert = 5, IncrementWrap = 6, DecrementWrap = 7,
}

[Flags]
public enum ColorMask { None = 0, R = 1, G = 2, B = 4, A = 8, RGB = 7, RGBA = 15 }

public enum Switch { Off = 0, On = 1 }

/// <summary>Everything about a pass that isn't its program, as small numbers.</summary>
enum StateKey
{
    SourceBlend, DestinationBlend, SourceAlphaBlend, DestinationAlphaBlend, BlendOperation,
    DepthTest, DepthWrite,
    Cull,
    ColorMask,
    StencilReference, StencilTest, StencilPass, StencilFail, StencilDepthFail, StencilReadMask, StencilWriteMask,
    DepthSlope, DepthBias,
}

/// <summary>A number that is fixed, or read from a property each time.</summary>
readonly record struct StateValue(int Fixed, PropertyId Property = default)
{
    public static implicit operator StateValue(int value) => new(value);

    public int Read(in ValueLayers values) => Property.Number == 0 ? Fixed : (int)(values.Find(Property)?.Given.X ?? Fixed);
}

static class RenderState
{
    public static readonly int Count = Enum.GetValues<StateKey>().Length;

    static readonly BlendingFactor[] Factors =
    [
        BlendingFactor.Zero, BlendingFactor.One, BlendingFactor.DstColor, BlendingFactor.SrcColor, BlendingFactor.OneMinusDstColor,
        BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcColor, BlendingFactor.DstAlpha, BlendingFactor.OneMinusDstAlpha,
        BlendingFactor.SrcAlphaSaturate, BlendingFactor.OneMinusSrcAlpha,
    ];

    static readonly BlendEquationModeEXT[] Operations = [BlendEquationModeEXT.FuncAdd, BlendEquationModeEXT.FuncSubtract,
        BlendEquationModeEXT.FuncReverseSubtract, BlendEquationModeEXT.Min, BlendEquationModeEXT.Max];

    static readonly GLEnum[] Tests =
    [
        GLEnum.Always, GLEnum.Never, GLEnum.Less, GLEnum.Equal, GLEnum.Lequal, GLEnum.Greater, GLEnum.Notequal, GLEnum.Gequal,
        GLEnum.Always,
    ];

    static readonly StencilOp[] Actions =
    [
        StencilOp.Keep, StencilOp.Zero, StencilOp.Replace, StencilOp.Incr, StencilOp.Decr, StencilOp.Invert, StencilOp.IncrWrap,
        StencilOp.DecrWrap,
    ];

    /// <summary>What the card has now; nothing is known at first.</summary>
    static readonly int[] Current = [.. Enumerable.Repeat(-1, Count)];

    /// <summary>A solid surface.</summary>
    public static StateValue[] Solid() =>
    [
        (int)Blend.One, (int)Blend.Zero, (int)Blend.One, (int)Blend.Zero, (int)BlendOperation.Add,
        (int)Compare.LessEqual, (int)Switch.On,
        (int)Cull.Back,
        (int)ColorMask.RGBA,
        0, (int)Compare.Off, (int)StencilAction.Keep, (int)StencilAction.Keep, (int)StencilAction.Keep, 255, 255,
        0, 0,
    ];

    /// <summary>Replaces whatever the picture holds and leaves its depth alone.</summary>
    public static StateValue[] FullScreen()
    {
        var states = Solid();
        states[(int)StateKey.DepthTest] = (int)Compare.Always;
        states[(int)StateKey.DepthWrite] = (int)Switch.Off;
        states[(int)StateKey.Cull] = (int)Cull.Off;
        return states;
    }

    /// <summary>The lines in a shader's text that set states, and the words that each of their places takes.</summary>
    public static readonly Dictionary<string, (StateKey Key, Type Words)[]> Lines = new()
    {
        ["#blend"] = [(StateKey.SourceBlend, typeof(Blend)), (StateKey.DestinationBlend, typeof(Blend)),
            (StateKey.SourceAlphaBlend, typeof(Blend)), (StateKey.DestinationAlphaBlend, typeof(Blend))],
        ["#blendop"] = [(StateKey.BlendOperation, typeof(BlendOperation))],
        ["#ztest"] = [(StateKey.DepthTest, typeof(Compare))],
        ["#zwrite"] = [(StateKey.DepthWrite, typeof(Switch))],
        ["#cull"] = [(StateKey.Cull, typeof(Cull))],
        ["#colormask"] = [(StateKey.ColorMask, typeof(ColorMask))],
        ["#stencil"] = [(StateKey.StencilReference, typeof(int)), (StateKey.StencilTest, typeof(Compare)),
            (StateKey.StencilPass, typeof(StencilAction)), (StateKey.StencilFail, typeof(StencilAction)),
            (StateKey.StencilDepthFail, typeof(StencilAction))],
        ["#stencilmask"] = [(StateKey.StencilReadMask, typeof(int)), (StateKey.StencilWriteMask, typeof(int))],
        ["#offset"] = [(StateKey.DepthSlope, typeof(int)), (StateKey.DepthBias, typeof(int))],
    };

    /// <summary>Sends the groups in which something differs.</summary>
    public static void Apply(ReadOnlySpan<int> wanted)
    {
        var gl = GraphicsDevice.Gl;
        if (Take(wanted, StateKey.SourceBlend, StateKey.BlendOperation))
        {
            bool replaces = wanted[..5] is [(int)Blend.One, (int)Blend.Zero, (int)Blend.One, (int)Blend.Zero, (int)BlendOperation.Add];
            Turn(EnableCap.Blend, !replaces);
            if (!replaces)
            {
                gl.BlendFuncSeparate(Factors[wanted[0]], Factors[wanted[1]], Factors[wanted[2]], Factors[wanted[3]]);
                gl.BlendEquation(Operations[wanted[4]]);
            }
        }
        if (Take(wanted, StateKey.DepthTest, StateKey.DepthTest)) gl.DepthFunc((DepthFunction)Tests[wanted[(int)StateKey.DepthTest]]);
        if (Take(wanted, StateKey.DepthWrite, StateKey.DepthWrite)) gl.DepthMask(wanted[(int)StateKey.DepthWrite] != 0);
        if (Take(wanted, StateKey.Cull, StateKey.Cull))
        {
            var hidden = (Cull)wanted[(int)StateKey.Cull];
            Turn(EnableCap.CullFace, hidden != Cull.Off);
            if (hidden != Cull.Off) gl.CullFace(hidden == Cull.Front ? TriangleFace.Front : TriangleFace.Back);
        }
        if (Take(wanted, StateKey.ColorMask, StateKey.ColorMask))
        {
            var mask = (ColorMask)wanted[(int)StateKey.ColorMask];
            gl.ColorMask((mask & ColorMask.R) != 0, (mask & ColorMask.G) != 0, (mask & ColorMask.B) != 0, (mask & ColorMask.A) != 0);
        }
        if (Take(wanted, StateKey.StencilReference, StateKey.StencilWriteMask))
        {
            var stencil = wanted[(int)StateKey.StencilReference..];
            Turn(EnableCap.StencilTest, stencil[1] != (int)Compare.Off);
            gl.StencilFunc((StencilFunction)Tests[stencil[1]], stencil[0], (uint)stencil[5]);
            gl.StencilOp(Actions[stencil[3]], Actions[stencil[4]], Actions[stencil[2]]);
            gl.StencilMask((uint)stencil[6]);
        }
        if (Take(wanted, StateKey.DepthSlope, StateKey.DepthBias))
        {
            int slope = wanted[(int)StateKey.DepthSlope], bias = wanted[(int)StateKey.DepthBias];
            Turn(EnableCap.PolygonOffsetFill, slope != 0 || bias != 0);
            gl.PolygonOffset(slope, bias);
        }
    }

    /// <summary>Clearing obeys the masks, so they are opened first.</summary>
    public static void OpenMasks()
    {
        Span<int> states = stackalloc int[Count];
        for (int i = 0; i < Count; i++) states[i] = Math.Max(Current[i], 0);
        states[(int)StateKey.ColorMask] = (int)ColorMask.RGBA;
        states[(int)StateKey.DepthWrite] = (int)Switch.On;
        states[(int)StateKey.StencilWriteMask] = 255;
        Apply(states);
    }

    static bool Take(ReadOnlySpan<int> wanted, StateKey first, StateKey last)
    {
        int start = (int)first, length = last - first + 1;
        if (wanted.Slice(start, length).SequenceEqual(Current.AsSpan(start, length))) return false;
        wanted.Slice(start, length).CopyTo(Current.AsSpan(start));
        return true;
    }

    static void Turn(EnableCap feature, bool on)
    {
        if (on) GraphicsDevice.Gl.Enable(feature); else GraphicsDevice.Gl.Disable(feature);
    }
}
