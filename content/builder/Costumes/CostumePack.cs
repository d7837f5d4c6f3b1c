using System.Text;
using System.Xml.Linq;
using Content.Cast;

namespace Content.Costumes;

/// <summary>
/// One instructor's bundle. Everything but the costume sets lies below "livecharacters/" and his number: the templates "body", "head" and
/// "hair", his eyes, sizes, materials, meshes and pictures.
/// </summary>
sealed class CostumePack
{
    const string Sequins = "sequins";
    /// <summary>Between the eyes.</summary>
    static readonly Vector3 LookPivot = new(0, 1.585f, .07f);
    /// <summary>On the upper lip. Fangs carry the place in the mouth's mesh as their own below the head's bone.</summary>
    static readonly Vector3 Canine = new(-.0092f, 1.5252f, .098f);
    /// <summary>Where a hand touches the headset.</summary>
    static readonly Vector3 Ear = new(.082f, 1.585f, 0);

    readonly Instructor man;
    readonly string name, springs, folder, source;
    readonly XElement muscles;
    readonly string? rig;
    readonly AssetPack cast;
    readonly FigureText figure;

    /// <param name="springs">How hair swings: see <see cref="HairSprings"/>.</param>
    /// <param name="muscles">Driven keys of all instructors, as the gallery's muscle lab saves them.</param>
    public CostumePack(Instructor man, string name, string springs, string muscles, string? rig, AssetPack cast)
    {
        (this.man, this.name, this.springs, this.muscles, this.rig, this.cast) = (man, name, springs, XElement.Parse(muscles), rig, cast);
        (folder, source) = ($"livecharacters/{man.Id}/", $"cast/{man.Id}/");
        figure = FigureText.Read(Encoding.UTF8.GetString(Get("figure", AssetType.Text).Span));
    }

    public void Fill(AssetPack pack)
    {
        foreach (var part in figure.Parts) pack.Add(MeshPath(part.Mesh), AssetType.Mesh, Get(part.Mesh, AssetType.Mesh));
        foreach (string picture in (string[])["iris", "lights", "blush"]) pack.Add(folder + picture, AssetType.Picture, Get(picture, AssetType.Picture));
        foreach (string kit in figure.Kits)
            foreach (string picture in (string[])["palette", "emblem"])
                pack.Add(PicturePath(kit, picture), AssetType.Picture, Get($"{kit}/{picture}", AssetType.Picture));
        foreach (string material in Surfaces.Names) Add(MaterialPath(material), Surfaces.Write(material, picture => PicturePath(figure.Kits[0], picture)));
        Add(MaterialPath("tears"), new("Material", new XAttribute("shader", "Character/Tears")));
        Add(folder + "body", Body());
        Add(folder + "head", Head());
        Add(folder + "hair", Hair());
        bool hasHeadset = figure.Parts.Exists(part => part.Mesh == Figure.Headset);
        if (hasHeadset)
        {
            Add(folder + "headset", Headset());
            Add(folder + "accessory", Accessory());
        }
        Add(folder + "eyes", Eyes());
        Add(folder + "sizes", Sizes());
        foreach (string kit in figure.Kits) AddKit(kit);
        Add(folder + "assets", CostumeTables.AssetsOf(man, name, folder));

        void Add(string path, XElement markup) => pack.AddMarkup(path, markup.ToString());

        void AddKit(string kit)
        {
            bool isUsual = kit == figure.Kits[0], glitters = man.Kits.Single(k => k.Name == kit).Sequins > 0;
            if (!isUsual) Add($"{folder}{kit}/textures", Textures(kit));
            if (glitters)
            {
                var sequins = Surfaces.Write("costume", picture => PicturePath(kit, picture));
                sequins.Add(new XAttribute("name", "costume"), new XAttribute("keywords", "SEQUINS"));
                Add(MaterialPath(Sequins), sequins);
                Add($"{folder}{kit}/body", Body(glitters));
            }
            if (cast.TryGet($"{source}{kit}/{Figure.Body}", AssetType.Mesh, out var cut)) pack.Add(MeshPath($"{kit}/{Figure.Body}"), AssetType.Mesh, cut);
            Add($"livecostumesets/{man.Id}/{kit}", new("LiveCostumeSet", new XAttribute("CharacterName", name), new XAttribute("CostumeName", "home"),
                new XAttribute("BaseTemplate", folder + "head"),
                new XAttribute("CostumeTemplate", glitters ? $"{folder}{kit}/body" : folder + "body"),
                new XAttribute("HairTemplate", folder + "hair"),
                hasHeadset ? new XAttribute("IntercomTemplate", folder + "headset") : null,
                isUsual ? null : new XAttribute("ColorVariantName", kit),
                isUsual ? null : new XAttribute("ColorVariantTextureSet", $"{folder}{kit}/textures")));
        }
    }

    ReadOnlyMemory<byte> Get(string asset, AssetType type) =>
        cast.TryGet(source + asset, type, out var data) ? data : throw new InvalidDataException($"The cast has no {type} \"{source}{asset}\".");

    string MeshPath(string mesh) => $"{folder}meshes/{mesh}";

    string MaterialPath(string material) => $"{folder}materials/{material}";

    /// <summary>Palettes are read pixel by pixel.</summary>
    string PicturePath(string kit, string picture) => picture switch
    {
        "palette" => $"{folder}{kit}/palette.sharp",
        "emblem" => $"{folder}{kit}/emblem",
        _ => folder + picture,
    };

    XElement Body(bool glitters = false)
    {
        var bones = Bones.Whole().Add("Look Pivot", "Head", LookPivot);
        var clothes = Part(Figure.Body, glitters ? Sequins : "costume");
        if (glitters)
        {
            clothes.Add(new XAttribute("id", Figure.Body));
            bones.Add("Pocket", "Spine3", Skeleton.Get("Spine3").Position, [.. Pocket()]);
        }
        return Thing("Body", man.Face.Fang ? new("FangMarker") : null,
            new("Animator"), new("CharaAnimator"), new("SpringManager", new XAttribute("rootBone", "#Head")), new("EyeLookNew"), new("EyeHighlightFader"),
            new("LookAtController", new XAttribute("lookPivot", "#LookPivot")), Helpers(),
            new("DrivenKeyController", muscles.Elements()),
            Thing("MODEL", clothes), bones.Write());
    }

    /// <summary>What tumbles in it, and the shader that shows it.</summary>
    IEnumerable<XElement> Pocket()
    {
        yield return new("PhysicsScene", new XAttribute("gravity", 4), new XElement("movers", Enumerable.Range(0, 8).Select(i =>
            new XElement(
                "CircleMover",
                new XAttribute("position", FormattableString.Invariant($"{-.3f + i % 4 * .2f}, {.3f - i / 4 * .25f}")),
                new XAttribute("radius", ".11"),
                new XAttribute("bounce", ".4"), new XAttribute("friction", ".15")))));
        int slot = Array.IndexOf(figure.Parts.Single(part => part.Mesh == Figure.Body).Materials, "costume");
        yield return new(
            "PhysicsSceneToShader", new XAttribute("targetRenderer", "#" + Figure.Body),
            new XAttribute("materialIndex", slot), new XAttribute("physicsScene", "#Pocket"));
    }

    /// <summary>They turn half as far as their joints, whatever moves these.</summary>
    static XElement Helpers() => new("ConstraintController", new XElement("orientConstraints", Skeleton.Halves.Select(half =>
    {
        var joint = Skeleton.Bones[half.Joint];
        return new XElement("TavitOrientConstraint", new XAttribute("constrainedObject", "#" + Skeleton.Bones[half.Helper].Name),
            new XAttribute("targets", $"#{Skeleton.Bones[joint.Parent].Name} #{joint.Name}"));
    })));

    XElement Head()
    {
        string[] meshes = [.. figure.Parts.Select(part => part.Mesh).Where(mesh => mesh is not (Figure.Body or Figure.Hair or Figure.Headset or Figure.Fang))];
        XElement[] parts = [.. meshes.Select(Part)];
        parts[Array.IndexOf(meshes, Figure.Lids)].Add(new XAttribute("id", Figure.Lids));
        foreach (var (eye, side) in ((string, int)[])[(Figure.LeftEye, 1), (Figure.RightEye, -1)])
            parts[Array.IndexOf(meshes, eye)].Add(new XAttribute("id", eye), Highlight(eye, side));
        return Thing(name,
            [
                new("EyeLookDataHolder", new XAttribute("eyeLookData", folder + "eyes")),
                new("CharaScalerDataHolder", new XAttribute("charaScalerData", folder + "sizes")), new("BlushToken"),
                new("NamidaMaterialHolder", new XAttribute("namidaMaterial", MaterialPath("tears"))), .. parts,
                .. Habits(parts[Array.IndexOf(meshes, Figure.Mouth)], parts[Array.IndexOf(meshes, Figure.Brows)]),
                new Bones(meshes.SelectMany(BonesOf)).Write(), .. LookNodes(),
            ]);
    }

    /// <summary>The large light of an eye stays in sight while the lid comes down.</summary>
    XElement Highlight(string eye, int side)
    {
        // As the picture of the lights has it: from its middle, and how large.
        Vector2 light = new(-.137f, .207f);
        const float radius = .135f;
        var drawing = new EyeDrawing(man.Face);
        float width = 2 * drawing.IrisSize;
        Vector3 Place(Vector2 p) => MeshWriter.ToGame(HeadShape.Place(new(p.X, p.Y, 8)));
        Vector2 iris = drawing.IrisMiddle, size = new(width * HeadShape.Scale / 110, width * HeadShape.Scale / 100);
        var edge = Enumerable.Range(0, 6).Select(i => drawing.UpperEdge(i / 5f)).Select(p => Place(new(p.X * side, p.Y))).OrderByDescending(p => p.X);
        return new("EyeHighlightCollision", new XAttribute("eyeRenderer", "#" + eye), new XAttribute("eyelidRenderer", "#" + Figure.Lids),
            new XAttribute("localHighlightInitialPosition", Bones.Text(Place(new Vector2(iris.X * side, iris.Y) + light * width))),
            new XAttribute("highlightRadius", FormattableString.Invariant($"{radius * size.Y:0.#####}")),
            new XAttribute("localToUVScale", FormattableString.Invariant($"{-1 / size.X:0.###}, {1 / size.Y:0.###}")),
            new XElement("localEdgePoints", edge.Select(p => new XElement("Vector3", new XAttribute("value", Bones.Text(p))))));
    }

    /// <summary>What his face always does.</summary>
    IEnumerable<XElement> Habits(XElement mouth, XElement brows)
    {
        var face = man.Face;
        if (face.Wry > 0)
            brows.Add(new XElement("BlendShapeSetter", new XElement("targetRecords",
                new XElement("TargetRecord", new XAttribute("targetName", "wry"), new XAttribute("targetWeight", 100 * face.Wry)))));
        if (face.Laugh < 1)
        {
            var shapes = Mesh.Read(Get(Figure.Mouth, AssetType.Mesh)).BlendShapes;
            var laughing = Enumerable.Range(0, shapes.Length).Where(i => shapes[i].Name is "smile" or "glad");
            mouth.Add(new XElement(
                "BlendShapeLimitter", new XAttribute("maxWeight", 100 * face.Laugh),
                new XAttribute("targetIndices", string.Join(' ', laughing))));
        }
        if (!face.Fang) yield break;
        mouth.Add(new XAttribute("id", Figure.Mouth));
        yield return new("FangConstraint", new XAttribute("mouthRenderer", "#" + Figure.Mouth), new XAttribute("fangs", "#" + Figure.Fang));
        var tooth = Thing(Figure.Fang, new XElement("MeshRenderer", new XAttribute("mesh", MeshPath(Figure.Fang)), Materials(Figure.Fang)));
        tooth.Add(new XAttribute("id", Figure.Fang), new XAttribute("localPosition", Bones.Text(Skeleton.Get("Head").Position + Canine)));
        yield return tooth;
    }

    XElement Hair()
    {
        var bones = new Bones(BonesOf("Hair").Where(bone => figure.Bones.All(own => own.Name != bone)).Concat(HairSprings.Touched));
        new HairSprings(springs, man.Hair.Cut.ToString(), rig).AddTo(bones, figure.Bones);
        return Thing("Hair", Thing("MODEL", Part("Hair")), bones.Write());
    }

    IEnumerable<string> BonesOf(string mesh) => Mesh.Read(Get(mesh, AssetType.Mesh)).Bones;

    /// <summary>Hangs on the head, and its mesh lies where the figure has it.</summary>
    XElement Headset()
    {
        var headset = Thing(Figure.Headset, HeadsetRenderer());
        headset.Add(new XAttribute("localPosition", Bones.Text(-Skeleton.Get("Head").Position)));
        var ear = Thing("C_Intercom");
        ear.Add(new XAttribute("localPosition", Bones.Text(Ear)));
        headset.Add(ear);
        return headset;
    }

    /// <summary>The same for tools: it brings the way to its place along.</summary>
    XElement Accessory() => Thing(Figure.Headset,
        new Bones(["Head"]).Add(Figure.Headset, "Head", default, HeadsetRenderer()).Add("C_Intercom", Figure.Headset, Ear).Write());

    XElement HeadsetRenderer() => new("MeshRenderer", new XAttribute("mesh", MeshPath(Figure.Headset)), Materials(Figure.Headset));

    XElement Part(string mesh) => Part(mesh, "costume");

    XElement Part(string mesh, string costume) => Thing(mesh,
        new XElement("SkinnedRenderer", new XAttribute("mesh", MeshPath(mesh)), new XAttribute("root", "#Reference"), Materials(mesh, costume)));

    XElement Materials(string mesh, string costume = "costume") => new("materials", figure.Parts.Single(part => part.Mesh == mesh).Materials
        .Select(slot => new XElement("Material", new XAttribute("value", MaterialPath(slot == "costume" ? costume : Surfaces.NameOf(mesh, slot))))));

    /// <summary>Clips move these: the first of each pair holds the second, whose place is what counts.</summary>
    static IEnumerable<XElement> LookNodes()
    {
        string[] steered = ["L_FaceLook", "R_FaceLook", "C_FaceLook", "L_EyeHighlight", "R_EyeHighlight", "C_EyeHighlight", "C_FaceLookTargetSwitch",
            "C_FaceLookLocatorSwitch", "C_TearSwitch"];
        yield return Thing("H_3_LookGrp", [.. steered.Select(node => Thing($"C_3_{node}_rot", Thing("C_3_" + node)))]);
        yield return new("Object", new XAttribute("name", "C_3_FaceLookLocator"), new XAttribute("localPosition", "0,1.5,3"));
    }

    /// <summary>Offsets are shares of the iris' picture, which is as wide as the iris itself. Clips mean half as much as these eyes can do.</summary>
    static XElement Eyes()
    {
        (string Name, string Value)[] values =
        [
            ("uMin", "-.22"), ("uMax", ".22"), ("vMin", "-.1"), ("vMax", ".06"), ("sidePivotScale", "-.44"), ("upPivotScale", ".2"),
            ("animationEyeRatio", "2.2,2"), ("leftHighlightUMin", "-.22"), ("leftHighlightUMax", ".22"), ("rightHighlightUMin", "-.22"),
            ("rightHighlightUMax", ".22"), ("highlightVMin", "-.1"), ("highlightVMax", ".06"),
        ];
        return new("EyeLookData", values.Select(v => new XAttribute(v.Name, v.Value)));
    }

    XElement Sizes()
    {
        return new("CharaScalerData", new XElement("scaleEntries", Entry("Reference", figure.BodySize), Entry("Head", figure.HeadSize)));

        static XElement Entry(string node, float size) => new("NamedScale", new XAttribute("name", node), new XAttribute("localScale", Bones.Text(new(size))));
    }

    /// <summary>The colours of a kit, and its cut.</summary>
    XElement Textures(string kit)
    {
        var set = new XElement("TextureSet", new XAttribute("characterName", name), new XAttribute("costumeName", kit),
            new XElement("materialEntries", Surfaces.Names.Select(material => new XElement("MaterialEntry", new XAttribute("materialName", material),
                new XElement("textureEntries", Surfaces.Pictures(material).Where(p => p.Picture is "palette" or "emblem").Select(p =>
                    new XElement("TextureEntry", new XAttribute("propertyName", p.Property), new XAttribute("texture", PicturePath(kit, p.Picture)))))))));
        if (man.Kits.Single(k => k.Name == kit).Cut != null)
            set.Add(new XElement("meshSet", new XElement("meshEntries",
                new XElement("MeshEntry", new XAttribute("rendererName", Figure.Body), new XAttribute("mesh", MeshPath($"{kit}/{Figure.Body}"))))));
        return set;
    }

    static XElement Thing(string name, params XElement?[] content) => new("Object", new XAttribute("name", name), content);
}
