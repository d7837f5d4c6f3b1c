using Vemlo;

namespace Content.Words;

/// <summary>The rows of all master tables, each with the line that it was made from.</summary>
public sealed class MasterRows
{
    readonly Dictionary<object, Place> places = new(ReferenceEqualityComparer.Instance);

    public List<Award> Awards { get; } = [];
    public List<Character> Characters { get; } = [];
    public List<HomeTalk> HomeTalks { get; } = [];
    public List<MuscleRank> MuscleRanks { get; } = [];
    public List<Vemlo.Music> Musics { get; } = [];
    public List<Prop> Props { get; } = [];
    public List<Talk> Talks { get; } = [];
    public List<TalkAnimation> TalkAnimations { get; } = [];
    public List<TalkParagraph> TalkParagraphs { get; } = [];
    public List<TalkPropAnimation> TalkPropAnimations { get; } = [];
    public List<Trainer> Trainers { get; } = [];
    public List<TrainingAnimation> TrainingAnimations { get; } = [];
    public List<TrainingPropAnimation> TrainingPropAnimations { get; } = [];
    public List<Voice> Voices { get; } = [];

    public void Add<T>(List<T> table, Place place, T row) where T : class
    {
        table.Add(row);
        places.Add(row, place);
    }

    public byte[] ToDatabase() => new DatabaseBuilder().Append(Awards).Append(Characters).Append(HomeTalks).Append(MuscleRanks).Append(Musics)
        .Append(Props).Append(Talks).Append(TalkAnimations).Append(TalkParagraphs).Append(TalkPropAnimations).Append(Trainers)
        .Append(TrainingAnimations).Append(TrainingPropAnimations).Append(Voices).Build();

    public Place PlaceOf(object row) => places[row];
}
