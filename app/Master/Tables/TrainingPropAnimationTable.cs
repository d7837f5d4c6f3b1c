/*
 * Finds training prop animations by id, by training animation or by prop; each of the last two has
 * its own sorted copy of the row array.
 */
namespace Vemlo.Tables;

public sealed class TrainingPropAnimationTable : Table<TrainingPropAnimation, long>
{
    public TrainingPropAnimationTable(TrainingPropAnimation[] rows) : base(rows)
    {
        ByTrainingAnimationId = Index(static row => row.TrainingAnimationId, "TrainingAnimationId");
        // PropId is a long here while PropTable takes int ids, so passing it on needs a narrowing
        // cast.
        ByPropId = Index(static row => row.PropId, "PropId");
    }

    public KeyIndex<TrainingPropAnimation, long> ByTrainingAnimationId { get; }

    public KeyIndex<TrainingPropAnimation, long> ByPropId { get; }

    public RowRange<TrainingPropAnimation> FindByTrainingAnimationId(long key) => ByTrainingAnimationId.FindAll(key);

    public RowRange<TrainingPropAnimation> FindByPropId(long key) => ByPropId.FindAll(key);
}
