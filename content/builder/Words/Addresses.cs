namespace Content.Words;

/// <summary>The names under which the game asks for what its tables mention. The rooms that build instructors, motions and props use them.</summary>
public static class Addresses
{
    public static string Instructor(int id, string kit) => $"livecostumesets/{id}/{kit}";

    /// <summary>
    /// A gesture's clips are this and "_1", then "_2" for what goes on until the next gesture. An exercise has "_1", "_2" and "_3" for
    /// start, loop and end, before that "_l" and "_r" when it is done side by side. A stretch is one clip of just this name.
    /// </summary>
    public static string Motion(string name) => $"motions/{name}";

    public static string Prop(string name) => $"props/{name}";

    /// <summary>What a prop does during an exercise: "_1", "_2" and "_3" like the exercise itself.</summary>
    public static string PropMotion(string prop, string exercise) => $"props/{prop}/{exercise}";
}
