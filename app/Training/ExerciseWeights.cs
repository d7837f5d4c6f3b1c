/*
 * Computes the weights for drawing a part of the body and then a training for it, all in the
 * constructor. Both start at 1 and are multiplied step by step: parts by how many trainings work
 * them, trainings by how rarely they would otherwise come, and at last both by the player's
 * wishes. The wishes come last so that the evening out, which reads the parts' weights, does not
 * work against them.
 */
namespace Vemlo;

/// <summary>How readily the parts of the body and the exercises that work them are drawn.</summary>
public sealed class ExerciseWeights
{
    /// <param name="trainings">What the player's chart allows.</param>
    public ExerciseWeights(IReadOnlyList<TrainingAnimation> trainings, GameData chart, TrainingSelectionSettingAsset setting)
    {
        Parts = [.. BodyParts.Trained.Where(part => chart.GetBodyPartsDifficulty(part) != TrainingPartDifficulty.None)
            .Select(part => new Weighted<TrainingProgramBodyParts>(part, 1))];
        Trainings = [.. trainings.Select(row => new Weighted<TrainingAnimation>(row, 1))];
        // Going on would give every part the weight 0, as no training works it.
        if (trainings.Count == 0) return;

        var counts = BodyParts.Trained.ToDictionary(part => part, part => trainings.Count(row => row.FillParts(part)));
        // At least 1, so it can be divided by; parts without trainings do not lower it.
        float usualCount = MathF.Round((float)counts.Values.Where(count => count > 0).DefaultIfEmpty(1).Average());
        float variety = Math.Clamp(setting.TrainingPartsAnimationVarietyFactor, 0, 1);
        // With 6 trainings where 4 are usual and a variety of .5, the factor is .5 * (1.5 - 1) + 1
        // = 1.25; a variety of 0 ignores the counts.
        Parts = Reweigh(Parts, (part, weight) => counts[part] == 0 ? 0
            : (variety * (counts[part] / usualCount - 1) + 1) * weight * part switch
            {
                TrainingProgramBodyParts.Abs => setting.TrainingAbsWeightMultiplier,
                TrainingProgramBodyParts.Leg => setting.TrainingLegWeightMultiplier,
                _ => 1,
            });

        // How likely an exercise would come if its part of the body were drawn first, and how far that is from the usual.
        float sum = (float)Parts.Sum(part => (double)part.Weight);
        // A training that works several parts adds up its chances. With two parts of equal weight,
        // worked by 4 and 2 trainings, it gets .125 or .25, and .375 if it works both.
        float[] likely = [.. trainings.Select(row => sum > 0
            ? Parts.Where(part => row.FillParts(part.Value)).Sum(part => part.Weight / sum * (1f / counts[part.Value]))
            : 0)];
        float usual = likely.Where(probability => probability > 0).DefaultIfEmpty(1).Average();
        float evenness = setting.TrainingAnimationProbabilityAverageFactor;
        // At an evenness of 1, half the usual chance doubles the weight; at 0 nothing is evened
        // out.
        Trainings = [.. Trainings.Zip(likely, (training, probability) => training with
        {
            Weight = (probability > 0 ? (usual / probability - 1) * evenness + 1 : 1) * training.Value.SelectionWeight,
        })];

        // What the player wishes.
        Parts = Reweigh(Parts, (part, weight) =>
            (int)chart.GetBodyPartsDifficulty(part) * .5f * setting.TrainingPartsUserSettingMultiplier * weight);
        Trainings = Reweigh(Trainings, (row, weight) =>
        {
            // Each part worked adds 2 at difficulty value 0, 1 at 1 and nothing from 2 on; a sum
            // of 2 with a factor of .5 halves the weight.
            int hate = BodyParts.Trained.Where(row.FillParts).Sum(part => Math.Max(0, 2 - (int)chart.GetBodyPartsDifficulty(part)));
            return MathF.Pow(2, -hate * setting.TrainingAnimationHateFactor) * weight;
        });
    }

    public Weighted<TrainingProgramBodyParts>[] Parts { get; }

    public Weighted<TrainingAnimation>[] Trainings { get; }

    static Weighted<T>[] Reweigh<T>(Weighted<T>[] choice, Func<T, float, float> weigh) =>
        [.. choice.Select(entry => entry with { Weight = weigh(entry.Value, entry.Weight) })];
}
