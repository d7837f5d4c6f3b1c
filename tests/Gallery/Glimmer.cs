using DALU2.Live;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>A net of travelling lights over the arch, flickering dust on both sides of it, and a row of glow sticks that swing by one curve.</summary>
public sealed class Glimmer : StageExhibit
{
    public override string About => "A net of travelling lights, flickering dust, and glow sticks that swing by one curve.";

    public override async Task Build()
    {
        await OpenStage(6, "motions/march_2", LiveSceneType.Training);
        var random = new Random(4);
        float Next(float from, float to) => from + (to - from) * (float)random.NextDouble();
        var dust = new SceneObject("Dust").Add<MeshRenderer>();
        dust.Mesh = Quads(600, i => (new(Next(2, 7) * (i % 2 * 2 - 1), Next(0, 5), Next(-8, -2)), i % 3, Next(0, 1)));
        var sticks = new SceneObject("Sticks").Add<MeshRenderer>();
        sticks.Mesh = Quads(24, i => (new(i * .5f - 5.75f, 1.2f, -4), i % 5, i / 24f));
        string points = string.Concat(Enumerable.Range(0, 18).Select(i =>
        {
            string at = string.Concat(Enumerable.Range(0, 4).Select(_ => string.Create(System.Globalization.CultureInfo.InvariantCulture,
                $"<V value='{Next(-7, 7):0.0}, {Next(3, 9):0.0}, {Next(-14, -10):0.0}' />")));
            return $"<Particle ResetLoopEnd='false' TimeOffset='0.{i:00}' Scale='0.{3 + i % 5}' Color='{(i % 2 == 0 ? "FFE86A" : "7CE4FF")}'> <Positions> {at} </Positions> </Particle>";
        }));
        string lines = string.Concat(Enumerable.Range(0, 18).SelectMany(i => (int[])[(i + 1) % 18, (i + 5) % 18], (i, j) =>
            $"<Edge ParticleIndex1='{i}' ParticleIndex2='{j}' Scale='0.25' Intensity='0.5' />"));
        var scene = new Template($"""
            <Object>
              <Object id="net">
                <LiveParticleSystem _behaviour="#net" />
                <LiveParticleSystemBehaviourParticleNetwork _shader="Stage/Network" _cycleDuration="24"> <_particles> {points} </_particles> <_edges> {lines} </_edges> </LiveParticleSystemBehaviourParticleNetwork>
              </Object>
            </Object>
            """, "glimmer", Resources.Source).Instantiate();
        var net = scene.Find<LiveParticleSystem>()!;
        EachFrame(() => net.SetTime(Time.Now));
        Show(dust, sticks);
    }

    static void Show(MeshRenderer dust, MeshRenderer sticks)
    {
        var flicker = new Curve(new CurveKey(0, 0), new CurveKey(.2f, 1), new CurveKey(.5f, .1f), new CurveKey(1, 0));
        var scene = new Template("""
            <Object>
              <Object id="dust"> <LiveBillboardParticleView _shader="Stage/Glimmer" _size="0.05, 0.05" _colors="FFFFFF FFE86A FF8FC0" /> </Object>
              <Object id="floors"> <LiveGlowStickView _shader="Stage/GlowStick" _pivot="-0.8" _intensity="1" _mvColors="FF5A3C FFC21F 1FE0A0 4FC8FF 9C7CFF" /> </Object>
            </Object>
            """, "views", Resources.Source).Instantiate();
        var view = scene.Find<LiveBillboardParticleView>()!;
        view.Show(dust);
        view.SetBrightnessAnimation(flicker);
        var swing = new LiveGlowStickAnimation { RotationZ = new(new CurveKey(0, -40), new CurveKey(.5f, 40), new CurveKey(1, -40)), FrameDiffRate = .5f };
        var older = scene.Find<LiveGlowStickView>()!;
        older.Show(sticks);
        EachFrame(() =>
        {
            view.SetAnimationIndex((int)(Time.Now % 2 * 15));
            older.SetAnimation(0, swing);
        });
    }

    /// <summary>Corner, colour, own number; size and light.</summary>
    static Mesh Quads(int count, Func<int, (Vector3 Place, int Color, float Own)> thing)
    {
        var mesh = new Mesh { Positions = new Vector3[count * 4], Uv0 = new Vector4[count * 4], Uv1 = new Vector4[count * 4] };
        for (int i = 0; i < count; i++)
        {
            var (place, color, own) = thing(i);
            for (int corner = 0; corner < 4; corner++)
            {
                mesh.Positions[i * 4 + corner] = place;
                mesh.Uv0[i * 4 + corner] = new((corner & 1) * 2 - 1, corner / 2 * 2 - 1, color, own);
                mesh.Uv1[i * 4 + corner] = new(2, 1.5f, 0, 0);
            }
        }
        mesh.Indices = [.. Enumerable.Range(0, count).SelectMany(static i => (int[])[i * 4, i * 4 + 1, i * 4 + 2, i * 4 + 2, i * 4 + 1, i * 4 + 3])];
        mesh.Changed();
        return mesh;
    }
}
