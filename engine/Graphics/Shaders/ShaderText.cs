/*
 * Splits a shader's text into what programs are built from: shared declarations and functions, and
 * for each pass its states, tags and code. The constructor does all the work through Read, which
 * offers each line that starts with # to IsOurs. Directives change the current pass and section,
 * and Target turns these two into the builder that gets the remaining lines. Included files run
 * through the same Read and share that state, so their lines act as if they stood in place of the
 * #include. States and tags above the first pass are the starting values of each #pass, so their
 * order in the text matters.
 */
using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>A shader's file, taken apart. See <see cref="Shader"/> for how one is written.</summary>
sealed class ShaderText
{
    /// <summary>More would hide an include that includes itself.</summary>
    const int MaxDepth = 8;

    /// <summary>
    /// Kept apart so that the properties' declarations come before shared code, even when a
    /// #property stands below a function that uses it.
    /// </summary>
    readonly StringBuilder declarations = new(), common = new();
    readonly StateValue[] states = RenderState.Solid();
    /// <summary>
    /// Null until the first #pass or #fullscreen; until then code, states and tags belong to the
    /// whole shader.
    /// </summary>
    PassText? pass;
    Section section;

    enum Section { Common, Vertex, Fragment }

    public readonly List<ShaderProperty> Properties = [];
    public readonly ShaderValues Defaults = new PropertyBlock();
    public readonly List<string> Keywords = [];
    public readonly Dictionary<string, string> Tags = [];
    public readonly List<PassText> Passes = [];
    /// <summary>The shader's own file first, then those it includes, in the order in which messages of the driver count them.</summary>
    public readonly List<string> Files = [];
    /// <summary>
    /// The last #queue in the text wins.
    /// </summary>
    public int Queue = 2000;

    /// <exception cref="ShaderException">A line isn't understood.</exception>
    public ShaderText(string name, string text)
    {
        Read(name, text, 0);
        if (Passes.Count == 0) throw new ShaderException($"{name}: There is no #pass.");
    }

    /// <summary>The declarations and functions that all passes share.</summary>
    public string Common => declarations.ToString() + common;

    void Read(string name, string text, int depth)
    {
        // Taken before the name is added, so it equals the file's index in Files: 0 for the shader
        // itself, 1 for its first include.
        int file = Files.Count, number = 0;
        Files.Add(name);
        bool isContinued = false;
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            number++;
            string[] words = line.TrimStart().StartsWith("#") ? Words(line) : [];
            try
            {
                if (words.Length > 0 && IsOurs(words, depth))
                {
                    isContinued = false;
                    continue;
                }
            }
            catch (Exception e) when (e is FormatException or ArgumentException or FileNotFoundException or IndexOutOfRangeException)
            {
                // A ShaderException from an included file isn't caught here, so it keeps the file
                // and line where the fault lies. A missing word shows up as an
                // IndexOutOfRangeException.
                throw new ShaderException($"{name}:{number}: {line.Trim()}: {e.Message}");
            }
            // The driver's messages then name the line of the right file.
            if (!isContinued) Target.Append(CultureInfo.InvariantCulture, $"#line {number} {file}\n");
            Target.Append(line).Append('\n');
            isContinued = true;
        }
    }

    /// <summary>
    /// The vertex builder is made when the first line for it arrives, so Vertex stays null in a
    /// pass without vertex code.
    /// </summary>
    StringBuilder Target => (pass, section) switch
    {
        (null, _) => common,
        (_, Section.Vertex) => pass.Vertex ??= new(),
        (_, Section.Fragment) => pass.Fragment,
        _ => pass.Common,
    };

    static string[] Words(ReadOnlySpan<char> line)
    {
        // Cuts off a trailing comment: "#pass Main // first" gives "#pass" and "Main".
        int comment = line.IndexOf("//");
        return (comment < 0 ? line : line[..comment]).ToString().Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries);
    }

    /// <returns>False for lines that the compiler's own preprocessor understands.</returns>
    bool IsOurs(string[] words, int depth)
    {
        switch (words[0])
        {
            case "#include":
                string path = words[1].Trim('"');
                // The shader itself has depth 0, so includes may nest eight deep; an #include in a
                // file at depth 8 fails.
                if (depth == MaxDepth) throw new FormatException("Files include each other without end.");
                Read(path, ShaderFiles.Read(path) ?? throw new FileNotFoundException("There is no such file."), depth + 1);
                return true;
            case "#property":
                AddProperty(words);
                return true;
            case "#keywords":
                Keywords.AddRange(words[1..]);
                // Counts the keywords of all #keywords lines so far, those of included files too.
                if (Keywords.Count > Shader.MaxKeywords) throw new FormatException($"More than {Shader.MaxKeywords} keywords.");
                return true;
            case "#queue":
                Queue = int.Parse(words[1], CultureInfo.InvariantCulture);
                return true;
            // Above the first pass the tag goes to all passes, which copy Tags when they are made;
            // below, it changes the current pass only. A repeated key overwrites the earlier
            // value.
            case "#tag":
                (pass?.Tags ?? Tags)[words[1]] = words[2];
                return true;
            case "#pass":
                // An unnamed pass is called by its index, "0" for the first. States and tags are
                // copied, so later directives don't reach into other passes.
                Passes.Add(pass = new(words.ElementAtOrDefault(1) ?? $"{Passes.Count}", [.. states], new(Tags)));
                section = Section.Common;
                return true;
            case "#fullscreen":
                // Starts from the full-screen states, not from those set above the passes, and its
                // code goes to the fragment part without a #fragment line.
                Passes.Add(pass = new(words.ElementAtOrDefault(1) ?? $"{Passes.Count}", RenderState.FullScreen(), new(Tags)));
                section = Section.Fragment;
                return true;
            case "#vertex" or "#fragment":
                if (pass == null) throw new FormatException("This belongs below a #pass.");
                section = words[0] == "#vertex" ? Section.Vertex : Section.Fragment;
                return true;
            // Reached only by words that no case above took.
            case var key when RenderState.Lines.TryGetValue(key, out var places):
                SetStates(words, places);
                return true;
            default:
                return false;
        }
    }

    void AddProperty(string[] words)
    {
        string kind = words[1];
        int length = 0;
        // "vector[16]" becomes the kind "vector" with length 16.
        if (kind.EndsWith(']'))
        {
            int bracket = kind.IndexOf('[');
            length = int.Parse(kind.AsSpan(bracket + 1)[..^1], CultureInfo.InvariantCulture);
            kind = kind[..bracket];
        }
        if (!ShaderProperty.IsKind(kind)) throw new FormatException($"Nothing is called \"{kind}\".");
        var property = new ShaderProperty(words[2], kind, length);
        Properties.Add(property);
        declarations.Append(property.Declaration).Append('\n');
        // What follows the name is joined again, so that "1 0 0 1" is read as one value. Without
        // it Defaults gets no entry.
        if (words.Length > 3) property.Read(string.Join(' ', words[3..]), Defaults, Resources.Source);
    }

    void SetStates(string[] words, (StateKey Key, Type Words)[] places)
    {
        var target = pass?.States ?? states;
        // Places without a word keep their state.
        for (int i = 0; i < Math.Min(places.Length, words.Length - 1); i++)
            target[(int)places[i].Key] = ReadState(words[i + 1], places[i].Words);
        // Alpha blends like the colours unless said otherwise.
        if (words[0] == "#blend" && words.Length == 3)
            (target[(int)StateKey.SourceAlphaBlend], target[(int)StateKey.DestinationAlphaBlend])
                = (target[(int)StateKey.SourceBlend], target[(int)StateKey.DestinationBlend]);
    }

    /// <summary>
    /// The order matters: a word in brackets names a property and is kept beside a 0, then whole
    /// numbers are taken as they are, and only then is the word looked up in the enum. An unknown
    /// enum name throws an ArgumentException, which Read turns into a ShaderException.
    /// </summary>
    static StateValue ReadState(string word, Type words) => word.StartsWith('[') ? new StateValue(0, word.Trim('[', ']'))
        : int.TryParse(word, CultureInfo.InvariantCulture, out int number) ? number
        : words.IsEnum ? Convert.ToInt32(Enum.Parse(words, word, ignoreCase: true), CultureInfo.InvariantCulture)
        : throw new FormatException($"\"{word}\" is no number.");
}

/// <summary>One pass as it stands in the file.</summary>
sealed class PassText(string name, StateValue[] states, Dictionary<string, string> tags)
{
    public readonly string Name = name;
    /// <summary>
    /// Held without copying, and SetStates writes into it, so each pass needs an array of its own.
    /// </summary>
    public readonly StateValue[] States = states;
    public readonly Dictionary<string, string> Tags = tags;
    /// <summary>
    /// Common takes the lines between #pass and the first #vertex or #fragment; no directive leads
    /// back to it within the pass.
    /// </summary>
    public readonly StringBuilder Common = new(), Fragment = new();
    /// <summary>None for a pass over the whole picture.</summary>
    public StringBuilder? Vertex;
}

/// <summary>A fault in a shader's text. The message begins with the file and line.</summary>
sealed class ShaderException(string message) : Exception(message);
