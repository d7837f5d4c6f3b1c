using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>
/// One number that a clip can move: a blend shape ("blendShape.blink"), an object's switch ("active"), or an authored member of the
/// transform or a component, whole or in part ("RectTransform.At.x", "Image.Color.a").
/// </summary>
sealed class ValueBinding
{
    static readonly ConcurrentDictionary<(Type, string), (Func<object, float> Get, Action<object, float> Set)?> Accessors = [];
    readonly object target;
    readonly Func<object, float> get;
    readonly Action<object, float> set;

    ValueBinding(object target, Func<object, float> get, Action<object, float> set) =>
        (this.target, this.get, this.set) = (target, get, set);

    public float Value
    {
        get => get(target);
        set => set(target, value);
    }

    /// <returns>Null when the object has nothing of that name.</returns>
    public static ValueBinding? Create(SceneObject target, string property)
    {
        if (property == "active") return new(target, static o => ((SceneObject)o).Active ? 1 : 0, static (o, v) => ((SceneObject)o).Active = v >= .5f);
        int dot = property.IndexOf('.');
        if (dot < 0) return null;
        // As in markup, turns are degrees.
        string owner = property[..dot], member = property[(dot + 1)..].Replace("LocalRotation.", "LocalAngles.");
        if (owner == "blendShape")
        {
            foreach (var component in target.Components)
                if (component is IBlendShapes shapes && shapes.IndexOfShape(member) is >= 0 and var index)
                    return new(shapes, o => ((IBlendShapes)o).GetShape(index), (o, v) => ((IBlendShapes)o).SetShape(index, v));
            return null;
        }
        object? holder = Names(target.Transform, owner) ? target.Transform : target.Components.FirstOrDefault(c => Names(c, owner));
        if (holder == null) return null;
        return Accessors.GetOrAdd((holder.GetType(), member), static key => Compile(key.Item1, key.Item2)) is { } accessor
            ? new(holder, accessor.Get, accessor.Set) : null;
    }

    static bool Names(object thing, string name)
    {
        for (var type = thing.GetType(); type != null && type != typeof(object); type = type.BaseType)
            if (type.Name == name) return true;
        return false;
    }

    static (Func<object, float>, Action<object, float>)? Compile(Type type, string path)
    {
        const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase;
        string[] parts = path.Split('.');
        if (FindMember(type, parts[0]) is not { } member) return null;
        var target = Expression.Parameter(typeof(object));
        var value = Expression.Parameter(typeof(float));
        Expression whole = Expression.MakeMemberAccess(Expression.Convert(target, member.DeclaringType!), member);
        if (parts.Length == 1)
            return (Expression.Lambda<Func<object, float>>(ToFloat(whole), target).Compile(),
                Expression.Lambda<Action<object, float>>(Expression.Assign(whole, FromFloat(value, whole.Type)), target, value).Compile());

        if (parts.Length != 2 || !whole.Type.IsValueType) return null;
        var copy = Expression.Variable(whole.Type);
        var part = whole.Type.GetField(parts[1], Any) ?? (MemberInfo?)whole.Type.GetProperty(parts[1], Any);
        if (part == null) return null;
        var getter = Expression.Lambda<Func<object, float>>(ToFloat(Expression.MakeMemberAccess(whole, part)), target).Compile();
        // Records have parts that only a constructor may set, so their backing field is written.
        var field = part as FieldInfo ?? whole.Type.GetField($"<{part.Name}>k__BackingField", Any);
        if (field == null) return null;
        if (field.IsInitOnly) return (getter, SetThroughReflection(member, field));
        var write = Expression.Block([copy], Expression.Assign(copy, whole),
            Expression.Assign(Expression.Field(copy, field), FromFloat(value, field.FieldType)), Expression.Assign(whole, copy));
        return (getter, Expression.Lambda<Action<object, float>>(write, target, value).Compile());

        static MemberInfo? FindMember(Type? type, string name)
        {
            for (; type != null; type = type.BaseType)
            {
                MemberInfo? found = type.GetProperty(name, Any | BindingFlags.DeclaredOnly);
                found ??= type.GetField(name, Any | BindingFlags.DeclaredOnly);
                if (found != null) return found;
            }
            return null;
        }
    }

    static Action<object, float> SetThroughReflection(MemberInfo member, FieldInfo part)
    {
        // Colours are the one readonly value that clips move; they are rebuilt part by part.
        if (part.DeclaringType != typeof(Color)) throw new NotSupportedException($"{part.DeclaringType} can't be moved in parts.");
        var target = Expression.Parameter(typeof(object));
        var value = Expression.Parameter(typeof(float));
        var whole = Expression.MakeMemberAccess(Expression.Convert(target, member.DeclaringType!), member);
        Expression[] parts = [.. "RGBA".Select(letter => part.Name.Contains($"<{letter}>") ? value
            : (Expression)Expression.Property(whole, letter.ToString()))];
        var constructor = typeof(Color).GetConstructor([typeof(float), typeof(float), typeof(float), typeof(float)])!;
        return Expression.Lambda<Action<object, float>>(Expression.Assign(whole, Expression.New(constructor, parts)), target, value).Compile();
    }

    static Expression ToFloat(Expression e) => e.Type == typeof(bool)
        ? Expression.Condition(e, Expression.Constant(1f), Expression.Constant(0f)) : Expression.Convert(e, typeof(float));

    static Expression FromFloat(Expression e, Type type) => type == typeof(bool)
        ? Expression.GreaterThanOrEqual(e, Expression.Constant(.5f)) : Expression.Convert(e, type);
}
