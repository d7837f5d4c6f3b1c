using System.Runtime.InteropServices;

namespace Content.Cast;

/// <summary>A corner of a piece. What <see cref="Picture"/> and <see cref="Detail"/> mean is said by <see cref="MeshWriter"/>.</summary>
record struct Vertex(Vector3 Position, Vector3 Normal, Vector2 Picture = default, Vector3 Detail = default)
{
    public static Vertex Between(in Vertex a, in Vertex b, float t) => new(
        Vector3.Lerp(a.Position, b.Position, t), Sdf.Unit(Vector3.Lerp(a.Normal, b.Normal, t)),
        Vector2.Lerp(a.Picture, b.Picture, t), Vector3.Lerp(a.Detail, b.Detail, t));
}

record struct Triangle(int A, int B, int C, Paint Paint);

/// <summary>
/// A part of a figure while it is being made: triangles with one paint each. All pieces share one space, in which the numbers of
/// an artist are handy: centimetres, x to his own left, y up, z ahead, triangles counter-clockwise from outside.
/// <see cref="MeshWriter"/> turns it into the game's space.
/// </summary>
sealed class Piece
{
    public List<Vertex> Vertices = [];
    public List<Triangle> Triangles = [];
    /// <summary>Where expressions move the vertices: offsets, as many as there are vertices.</summary>
    public Dictionary<string, Vector3[]> Shapes = [];
    /// <summary>1 is the usual ink line around things, 0 none.</summary>
    public float Outline = 1;
    /// <summary>What it was made of, if it is the surface of a solid.</summary>
    public Func<Vector3, float>? Solid;
    /// <summary>Centimetres by which it is drawn nearer than it is: ink lies on skin and cloth without sinking in.</summary>
    public float Lift;

    public Span<Vertex> Span => CollectionsMarshal.AsSpan(Vertices);

    public int Add(Vector3 position, Vector3 normal, Vector2 picture = default, Vector3 detail = default)
    {
        Vertices.Add(new(position, normal, picture, detail));
        return Vertices.Count - 1;
    }

    public void AddQuad(int a, int b, int c, int d, Paint paint)
    {
        Triangles.Add(new(a, b, c, paint));
        Triangles.Add(new(a, c, d, paint));
    }

    public Piece Append(Piece other)
    {
        int start = Vertices.Count;
        Vertices.AddRange(other.Vertices);
        foreach (var t in other.Triangles) Triangles.Add(new(t.A + start, t.B + start, t.C + start, t.Paint));
        return this;
    }

    /// <summary>Moves all vertices, and the places to which expressions move them.</summary>
    public Piece Deform(Func<Vector3, Vector3> move)
    {
        var span = Span;
        foreach (var offsets in Shapes.Values)
            for (int i = 0; i < offsets.Length; i++)
                if (offsets[i] != default) offsets[i] = move(span[i].Position + offsets[i]) - move(span[i].Position);
        foreach (ref var v in span) v.Position = move(v.Position);
        return this;
    }

    /// <summary>Adds the other half of something that was made for his left side only.</summary>
    public Piece WithMirrorImage()
    {
        int count = Vertices.Count, triangles = Triangles.Count;
        var flip = new Vector3(-1, 1, 1);
        for (int i = 0; i < count; i++)
        {
            var v = Vertices[i];
            Vertices.Add(v with { Position = v.Position * flip, Normal = v.Normal * flip });
        }
        for (int i = 0; i < triangles; i++)
        {
            var t = Triangles[i];
            Triangles.Add(new(t.A + count, t.C + count, t.B + count, t.Paint));
        }
        return this;
    }

    public Piece OnHisRight()
    {
        int triangles = Triangles.Count;
        WithMirrorImage().Triangles.RemoveRange(0, triangles);
        return Compact();
    }

    /// <summary>Deletes the triangles whose corners are all hidden: skin under cloth, scalp under hair.</summary>
    public Piece Remove(Func<Vector3, bool> hidden)
    {
        var gone = new bool[Vertices.Count];
        Parallel.For(0, gone.Length, i => gone[i] = hidden(Vertices[i].Position));
        Triangles.RemoveAll(t => gone[t.A] && gone[t.B] && gone[t.C]);
        return Compact();
    }

    /// <summary>Forgets vertices that no triangle uses.</summary>
    public Piece Compact()
    {
        var places = new int[Vertices.Count];
        Array.Fill(places, -1);
        var kept = new List<Vertex>(Vertices.Count);
        var triangles = CollectionsMarshal.AsSpan(Triangles);
        foreach (ref var t in triangles) t = new(Keep(t.A), Keep(t.B), Keep(t.C), t.Paint);
        Vertices = kept;
        return this;

        int Keep(int v)
        {
            if (places[v] >= 0) return places[v];
            kept.Add(Vertices[v]);
            return places[v] = kept.Count - 1;
        }
    }
}
