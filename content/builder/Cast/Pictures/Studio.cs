using System.Runtime.InteropServices;
using SkiaSharp;

namespace Content.Cast;

/// <summary>Where an instructor is dressed, posed and drawn.</summary>
sealed class Studio(Instructor man, Figure figure)
{
    readonly Dictionary<KitColours, (CastPalette Palette, CastDrawing Emblem)> kits =
        man.Kits.ToDictionary(kit => kit, kit => (CastPalette.Of(man, kit), Emblems.Draw(man.Outfit.Emblem, kit)));
    readonly CastDrawing iris = FacePictures.Iris(man.Face), lights = FacePictures.Lights(), blush = FacePictures.Blush();
    readonly SmallFigure smallSize = new();
    readonly Lazy<Figure> small = new(() => figure.With(SmallFigure.FaceOf(man.Face)));

    public Instructor Man => man;

    /// <summary>At his real size.</summary>
    public Model Pose(string pose, string mood, int kit = 0)
    {
        var bones = CastPose.Find(pose).BoneTransforms();
        Vector3 neck = BodyShape.Joint("Head");
        var head = Matrix4x4.CreateScale(man.HeadSize, neck);
        bones[HairBones.Head] = head * bones[HairBones.Head];
        for (int i = HairBones.First; i < bones.Length; i++) bones[i] = head * bones[i];
        for (int i = 0; i < bones.Length; i++) bones[i] *= Matrix4x4.CreateScale(man.BodySize);
        return Pose(bones, mood, kit).OnFloor();
    }

    /// <summary>A square view of his head.</summary>
    public View HeadView(int size, float span, float yaw)
    {
        float neck = BodyShape.Joint("Head").Y, middle = neck + 9.8f * man.HeadSize;
        return new(size, size) { Target = new(0, middle * man.BodySize, 0), Span = span * man.BodySize * man.HeadSize, Yaw = yaw, Pitch = 1 };
    }

    /// <param name="bones">As <see cref="CastPose.BoneTransforms"/> gives them.</param>
    public Model Pose(Matrix4x4[] bones, string mood, int kit = 0) => Dress(figure, bones, mood, kit, null);

    /// <summary>The small figure.</summary>
    public Model PoseSmall(string pose, string mood, int kit = 0) =>
        Dress(small.Value, CastPose.Find(pose).BoneTransforms(smallSize), mood, kit, smallSize).OnFloor();

    Model Dress(Figure of, Matrix4x4[] bones, string mood, int kit, SmallFigure? size)
    {
        // A pointed tooth finds its place only on the stage.
        Limb[] limbs = [.. of.Limbs.Where(limb => limb.Mesh.Name != Figure.Fang)];
        var meshes = new PosedMesh[limbs.Length];
        Parallel.For(0, meshes.Length, i => meshes[i] = new(limbs[i], bones, mood, size));
        var (palette, emblem) = kits[man.Kits[kit]];
        return new(meshes, palette, iris, lights, blush, emblem);
    }

    /// <summary>Much smaller than PNG, and no difference can be seen.</summary>
    public static byte[] ToWebp(Vector4[] pixels, int width, int height)
    {
        using var bitmap = ToBitmap(pixels, width, height);
        using var data = bitmap.Encode(SKEncodedImageFormat.Webp, 92);
        return data.ToArray();
    }

    public static SKBitmap ToBitmap(Vector4[] pixels, int width, int height)
    {
        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var bytes = new byte[pixels.Length * 4];
        for (int i = 0; i < pixels.Length; i++)
            for (int k = 0; k < 4; k++) bytes[i * 4 + k] = (byte)(pixels[i][k] * 255 + .5f);
        Marshal.Copy(bytes, 0, bitmap.GetPixels(), bytes.Length);
        return bitmap;
    }
}
