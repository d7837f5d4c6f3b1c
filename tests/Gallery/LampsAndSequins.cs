/*
 * Lights a performer with three circling lamps and fastens a small clear sheet to his chest, in
 * which a 2D physics scene moves eight discs. PhysicsSceneToShader connects that scene with the
 * sheet's renderer, and the Pocket shader draws the discs from the numbers it finds in its
 * properties. Pin puts the sheet back on the skin in the late update by blending the bones of one
 * chosen vertex. FastenTo has to choose that vertex before the first late update.
 */
using Tavit.Physics2D;
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>
/// "--who 24 --motion march_2": coloured lamps of the scene circle about him, and in the clear pocket that keeps to the skin of his chest sequins tumble
/// and pile up.
/// </summary>
public sealed class LampsAndSequins : StageExhibit
{
    public override string About => "Coloured lamps circle about him, and sequins tumble in the pocket on his chest.";

    /// <summary>
    /// The shader text is built with one pair of properties and one call of show for each of these,
    /// and AddPocket adds as many movers. Both sides have to use the same number.
    /// </summary>
    const int Count = 8;
    /// <summary>
    /// A disc's radius in the shader is this times 0.5 / size, so size 0.5 gives radius 0.1. Its
    /// middle lies where mapped is 0.5 - size / 2, here 0.25, and Y is turned over. The vertex
    /// shader divides by 0.2, which takes 0.1 on the sheet to 0.5, half a side of the physics
    /// bounds.
    /// </summary>
    const float Drawn = .1f;

    /// <summary>What a costume's shader would do with them: find each circle's place and radius again, and let it glint.</summary>
    static readonly Shader Pocket = new("Sequins", $$"""
        {{string.Concat(Enumerable.Range(0, Count).Select(i => $"#property vector _Spangle{i}_position\n#property float _Spangle{i}_size 1\n"))}}
        #cull Off
        #queue 2600
        #blend SourceAlpha OneMinusSourceAlpha Zero One
        #pass Surface
        varying vec2 on;
        #vertex
        void main() { on = position.xy / 0.2; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void show(vec2 mapped, float size, vec3 color)
        {
            float radius = {{Drawn}} * 0.5 / size;
            vec2 place = (mapped - 0.5 + size * 0.5) * 2.0 * radius * vec2(1.0, -1.0);
            float inside = length(on - place) / radius, glint = pow(max(0.0, sin(dot(place, vec2(31.0, 47.0)) + _Time * 3.0)), 6.0);
            result = mix(result, vec4(color * (1.2 - 0.5 * inside) + glint, 1.0), smoothstep(1.0, 0.88, inside));
        }
        void main()
        {
            result = vec4(0.9, 0.95, 1.0, 0.22);
            {{string.Concat(Enumerable.Range(0, Count).Select(i => $"show(_Spangle{i}_position.xy, _Spangle{i}_size, vec3({(i % 2 == 0 ? "1.0, 0.62, 0.1" : "0.2, 0.7, 1.0")}));\n"))}}
        }
        """);

    public override async Task Build()
    {
        var stage = await OpenStage(Number("--who", 24), $"motions/{Option("--motion") ?? "march_2"}", LiveSceneType.Training);
        AddLamps();
        AddPocket(stage.CurrentCharacterAnimator!.Object);
    }

    static void AddLamps()
    {
        var lamps = new Template("""
            <Object>
              <SceneLightToShaderController />
              <Object> <SceneLight Type="Point" Color="FF3060" Intensity="1.6" Range="4" /> </Object>
              <Object> <SceneLight Type="Point" Color="20D0FF" Intensity="1.6" Range="4" /> </Object>
              <Object> <SceneLight Type="Spot" Color="FFE040" Intensity="1.4" Range="9" SpotAngle="40" /> </Object>
            </Object>
            """, "lamps").Instantiate().FindAll<SceneLight>();
        EachFrame(() =>
        {
            foreach (var (i, lamp) in lamps.Index())
            {
                // 2.1 is about a third of a full turn, so the three lamps stay evenly spread; at
                // 0.7 a second one round takes about nine seconds. Their heights are 1.1, 1.5 and
                // 1.9.
                var (sin, cos) = MathF.SinCos((float)Time.Now * .7f + i * 2.1f);
                lamp.Transform.SetPlace(new(sin * 1.6f, 1.1f + .4f * i, cos * 1.6f), Turn.Look(new Vector3(0, 1, 0) - lamp.Transform.Position));
            }
        });
    }

    static void AddPocket(SceneObject man)
    {
        var pocket = new Template("""
            <Object id="pocket">
              <MeshRenderer /> <PhysicsScene gravity="4"> <bounds size="1, 1" /> </PhysicsScene>
              <PhysicsSceneToShader targetRenderer="#pocket" physicsScene="#pocket" />
            </Object>
            """, "pocket").Instantiate(man.Transform);
        // The pin finds its vertex here, at once, because its late update reads the skin without
        // asking whether there is one.
        pocket.Add<Pin>().FastenTo(man, "Spine3");
        pocket.Layer = Layers.Character;
        var renderer = pocket.Get<MeshRenderer>()!;
        renderer.Mesh = Solids.Sheet(Vector3.UnitX * .1f, Vector3.UnitY * .1f);
        renderer.Materials = [new(Pocket)];
        // Two rows of four: number 5 is in column 1 of row 1, at X -0.1 and Y 0.05. The division
        // is one of whole numbers and picks the row.
        for (int i = 0; i < Count; i++) pocket.Get<PhysicsScene>()!.Movers.Add(new(new(-.3f + i % 4 * .2f, .3f - i / 4 * .25f), .11f, .4f, .15f));
    }

    /// <summary>Keeps to a point of his skin, however many bones pull at it.</summary>
    [Runs(Late = LateOrder.FaceDetails)]
    sealed class Pin : Component
    {
        /// <summary>
        /// How far the sheet stands off the skin, along the direction the skin faces.
        /// </summary>
        const float Thickness = .015f;

        SkinnedRenderer skin = null!;
        int vertex;

        /// <summary>Where the skin is farthest ahead of this bone.</summary>
        public void FastenTo(SceneObject man, string bone)
        {
            // Several skins may hang on this bone; the one with the most vertices is taken. At
            // least one has to have the bone, or the next line has nothing to work with.
            skin = man.FindAll<SkinnedRenderer>().Where(part => part.Bones.Any(b => b?.Name == bone)).MaxBy(part => part.Mesh!.Positions.Length)!;
            // Takes the bone's present place back into the space of the mesh, where the vertices
            // below are given, so that the two can be compared in whatever pose he stands.
            var middle = new SkinnedMeshTransform(skin, skin.Bones.First(b => b?.Name == bone)!).InverseTransformPoint(man.FindChildByName(bone)!.Position);
            // Being ahead counts for a vertex, and lying aside of the bone counts four times
            // against it: one that is 0.01 farther aside must be more than 0.04 farther ahead to
            // win.
            vertex = Enumerable.Range(0, skin.Mesh!.Positions.Length)
                .MaxBy(i => skin.Mesh.Positions[i].Z - 4 * ((skin.Mesh.Positions[i] - middle) with { Z = 0 }).Length());
        }

        protected override void OnLateUpdate()
        {
            var mesh = skin.Mesh!;
            Vector3 point = mesh.Positions[vertex], place = default, ahead = default, up = default;
            for (int i = 0; i < 4; i++)
            {
                // A vertex has up to four bones; places with no weight are passed over, and their
                // index isn't read.
                if (mesh.BoneWeights[vertex][i] is not (> 0 and var share)) continue;
                // The four bone indices are packed into one number, eight bits each: for i = 2 it
                // is shifted by 16 and the lowest byte is kept.
                var bone = new SkinnedMeshTransform(skin, (int)(mesh.BoneIndices[vertex] >> i * 8 & 255));
                var (here, top) = (bone.TransformPoint(point), bone.TransformPoint(point + Vector3.UnitY));
                place += share * here;
                // A direction is the difference of two transformed points, so the bone's own
                // position drops out. It is weighted like the place, and the sheet thus turns with
                // the skin.
                ahead += share * (bone.TransformPoint(point + Vector3.UnitZ) - here);
                up += share * (top - here);
            }
            // Blended directions can come out shorter or longer than 1, so the length is set right
            // before the thickness is applied.
            Transform.SetPlace(place + ahead.Normal() * Thickness, Turn.Look(ahead, up));
        }
    }
}
