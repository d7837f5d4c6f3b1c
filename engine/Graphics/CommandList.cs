namespace Engine;

/// <summary>
/// Drawing that is written down once and repeated at a camera's <see cref="HookPoint"/>, or whenever it is run. Materials, renderers and
/// meshes are drawn as they are at that moment; all else is as written. Writing the same list anew each frame allocates nothing.
/// </summary>
public sealed class CommandList(string name = "Commands")
{
    static readonly Dictionary<int, RenderTexture> Temporaries = [];
    readonly List<Command> commands = [];
    bool hasFailed;

    public string Name { get; } = name;

    /// <summary>One step, with whatever it needs of these.</summary>
    readonly record struct Command(CommandAction Run)
    {
        public CommandTexture Source { get; init; }
        public CommandTexture Destination { get; init; }
        public object? Subject { get; init; }
        public Material? Material { get; init; }
        public PropertyId Id { get; init; }
        public int Number { get; init; }
        public int? Pass { get; init; }
        public bool Flag { get; init; }
        public Vector4 Vector { get; init; }
        public Matrix4x4 Matrix { get; init; }
        public Matrix4x4 Projection { get; init; }
    }

    delegate void CommandAction(in Command command, Camera? camera);

    public void Clear() => commands.Clear();

    /// <summary>Later draws go here. At first they go to the camera's target.</summary>
    public void SetTarget(CommandTexture target) => commands.Add(new(static (in c, camera) =>
        Pipeline.SetTarget(c.Destination.ForDrawing(camera))) { Destination = target });

    /// <param name="color">As on screen; none leaves the colours alone.</param>
    public void ClearTarget(Color? color, bool depth = true) => commands.Add(new(static (in c, _) =>
        Pipeline.Clear(c.Number == 1 ? Color.FromVector(c.Vector) : null, c.Flag))
        { Vector = color?.Vector ?? default, Number = color == null ? 0 : 1, Flag = depth });

    /// <summary>See <see cref="Camera.View"/> and <see cref="Camera.Projection"/>. At first they are the camera's.</summary>
    public void SetView(in Matrix4x4 view, in Matrix4x4 projection) => commands.Add(new(static (in c, _) =>
        Pipeline.SetView(c.Matrix, c.Projection)) { Matrix = view, Projection = projection });

    /// <summary>Later draws leave the target alone outside this part, from (0, 0) in its lower left corner to (1, 1), until the target changes.</summary>
    public void Limit(Rect part) => commands.Add(new(static (in c, _) => Pipeline.Limit(new(c.Vector.X, c.Vector.Y, c.Vector.Z, c.Vector.W)))
        { Vector = new(part.X, part.Y, part.Width, part.Height) });

    public void SetGlobal(PropertyId id, float value) => commands.Add(new(static (in c, _) => Shader.Globals.Set(c.Id, c.Vector.X))
        { Id = id, Vector = new(value, 0, 0, 0) });

    public void SetGlobal(PropertyId id, Vector4 value) => commands.Add(new(static (in c, _) => Shader.Globals.Set(c.Id, c.Vector))
        { Id = id, Vector = value });

    public void SetGlobal(PropertyId id, CommandTexture texture) => commands.Add(new(static (in c, camera) =>
        Shader.Globals.Set(c.Id, c.Source.ForReading(camera))) { Id = id, Source = texture });

    public void SetKeyword(string keyword, bool on) => commands.Add(new(static (in c, _) =>
        Shader.GlobalKeywords[(string)c.Subject!] = c.Flag) { Subject = keyword, Flag = on });

    /// <summary>A plain copy, stretched to the size of the destination.</summary>
    public void Copy(CommandTexture source, CommandTexture destination) => commands.Add(new(static (in c, camera) =>
        Drawing.Copy(c.Source.ForReading(camera) ?? Texture.Black, c.Destination.ForDrawing(camera)))
        { Source = source, Destination = destination });

    /// <summary>Hands the depth of what was drawn over to a target of the same size with one sample for each pixel.</summary>
    public void CopyDepth(CommandTexture source, CommandTexture destination) => commands.Add(new(static (in c, camera) =>
        c.Source.ForDrawing(camera).CopyDepth(c.Destination.ForDrawing(camera))) { Source = source, Destination = destination });

    /// <summary>See <see cref="Drawing.FullScreen"/>. The destination stays the target.</summary>
    /// <param name="within">Only where this camera has drawn something.</param>
    public void FullScreen(CommandTexture source, CommandTexture destination, Material material, int pass = 0, Camera? within = null) =>
        commands.Add(new(static (in c, camera) =>
            Drawing.FullScreen(c.Source.ForReading(camera), c.Destination.ForDrawing(camera), c.Material!, c.Number, ((Camera?)c.Subject)?.Filled))
            { Source = source, Destination = destination, Material = material, Number = pass, Subject = within });

    /// <summary>Runs a pass everywhere but where this camera has drawn something. Along the border some pixels belong to both parts.</summary>
    public void FullScreenAround(Camera around, CommandTexture source, CommandTexture destination, Material material, int pass = 0) =>
        commands.Add(new(static (in c, camera) =>
        {
            var (texture, target, hole) = (c.Source.ForReading(camera), c.Destination.ForDrawing(camera), ((Camera)c.Subject!).Filled);
            Draw(c, new(0, 0, hole.X, 1));
            Draw(c, Rect.FromEdges(hole.Right, 0, 1, 1));
            Draw(c, new(hole.X, 0, hole.Width, hole.Y));
            Draw(c, Rect.FromEdges(hole.X, hole.Upper, hole.Right, 1));

            void Draw(in Command c, Rect part)
            {
                if (part is { Width: > 0, Height: > 0 }) Drawing.FullScreen(texture, target, c.Material!, c.Number, part);
            }
        }) { Source = source, Destination = destination, Material = material, Number = pass, Subject = around });

    /// <param name="pass">One pass of the material; all that draw surfaces when omitted.</param>
    public void DrawMesh(Mesh mesh, in Matrix4x4 world, Material material, int slot = 0, int? pass = null) =>
        commands.Add(new(static (in c, _) =>
        {
            var mesh = (Mesh)c.Subject!;
            if (Renderer.TryGetIndices(mesh, c.Number, out var indices))
                new DrawPart(MeshBuffer.Of(mesh), indices, c.Matrix, null, null).Draw(c.Material!, c.Pass);
        }) { Subject = mesh, Matrix = world, Material = material, Number = slot, Pass = pass });

    /// <summary>
    /// Draws one slot of a renderer in its pose of that moment, even when the renderer is switched off; a destroyed one is left out.
    /// </summary>
    /// <param name="material">The slot's own when omitted. The renderer's values go before the material's.</param>
    public void DrawRenderer(Renderer renderer, int slot, Material? material = null, int? pass = null) =>
        commands.Add(new(static (in c, _) =>
        {
            if (((Renderer)c.Subject!).Alive() is { } renderer && (c.Material ?? renderer.Materials[c.Number]) is { } material
                && renderer.TryGetPart(c.Number, out var part)) part.Draw(material, c.Pass);
        }) { Subject = renderer, Number = slot, Material = material, Pass = pass });

    /// <summary>
    /// A target with undefined content that is known by its name, to these commands and to shaders, until it is returned or the camera
    /// has finished.
    /// </summary>
    /// <param name="width">0 for the size of the camera's target.</param>
    public void RentTexture(PropertyId id, int width, int height, TextureFormat format = TextureFormat.Rgba16F, bool depth = false,
        bool mipmaps = false) => commands.Add(new(static (in c, camera) =>
    {
        var (width, height) = ((int)c.Vector.X, (int)c.Vector.Y);
        if (width == 0 && camera?.Target is { } target) (width, height) = (target.Width, target.Height);
        Return(c.Id);
        var texture = Temporaries[c.Id] = RenderTexturePool.Rent(width, height, (TextureFormat)c.Number, c.Vector.Z != 0, mipmaps: c.Flag);
        Shader.Globals.Set(c.Id, texture);
    }) { Id = id, Vector = new(width, height, depth ? 1 : 0, 0), Number = (int)format, Flag = mipmaps });

    public void ReturnTexture(PropertyId id) => commands.Add(new(static (in c, _) => Return(c.Id)) { Id = id });

    /// <summary>Runs everything now, outside any camera: the first command has to set a target.</summary>
    public void Run()
    {
        Rendering.BeginPicture();
        Run(null);
        EndPicture();
    }

    /// <summary>A command that fails ends the list, not the picture. The log gets it once, not with every frame.</summary>
    internal void Run(Camera? camera)
    {
        try
        {
            for (int i = 0; i < commands.Count; i++)
            {
                var command = commands[i];
                command.Run(command, camera);
            }
            hasFailed = false;
        }
        catch (Exception e)
        {
            if (!hasFailed) Log.Error($"\"{Name}\" failed.", e);
            hasFailed = true;
        }
    }

    /// <summary>Gives back what the commands of a picture left behind.</summary>
    internal static void EndPicture()
    {
        foreach (var (id, texture) in Temporaries)
        {
            Shader.Globals.Remove(id);
            RenderTexturePool.Return(texture);
        }
        Temporaries.Clear();
    }

    internal static RenderTexture Temporary(PropertyId id) =>
        Temporaries.GetValueOrDefault(id) ?? throw new InvalidOperationException($"There is no temporary texture \"{id}\" at this point.");

    static void Return(PropertyId id)
    {
        if (!Temporaries.Remove(id, out var texture)) return;
        Shader.Globals.Remove(id);
        RenderTexturePool.Return(texture);
    }
}

/// <summary>A texture in a recorded command: a lasting one, a temporary one by its name, the camera's target, or none.</summary>
public readonly record struct CommandTexture
{
    readonly Texture? texture;
    readonly PropertyId id;
    readonly bool isCameras;

    CommandTexture(Texture? texture, PropertyId id = default, bool isCameras = false) =>
        (this.texture, this.id, this.isCameras) = (texture, id, isCameras);

    public static CommandTexture None => default;

    public static CommandTexture CameraTarget => new(null, isCameras: true);

    public static implicit operator CommandTexture(Texture? texture) => new(texture);

    public static implicit operator CommandTexture(PropertyId id) => new(null, id);

    public static implicit operator CommandTexture(string name) => new(null, name);

    internal Texture? ForReading(Camera? camera) => isCameras ? camera?.Target : id.Number != 0 ? CommandList.Temporary(id) : texture;

    internal RenderTexture ForDrawing(Camera? camera) => ForReading(camera) as RenderTexture
        ?? throw new InvalidOperationException(texture == null ? "There is no target to draw into." : $"{texture} can't be drawn into.");
}
