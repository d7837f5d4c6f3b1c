namespace Tavit.StringQueueExtensions;

/// <summary>Takes values from the front of a row. A cell that is missing or means nothing is a <see cref="FormatException"/>.</summary>
public static class ObjectBuilder
{
    public static string DequeueText(this Queue<string> queue) =>
        queue.TryDequeue(out string? item) ? item : throw new FormatException("The row ends too early.");

    public static int DequeueInt(this Queue<string> queue) => queue.DequeueText() is var item && TextRecordParsing.TryParse(item, out int number)
        ? number : throw new FormatException($"\"{item}\" is no whole number.");

    public static float DequeueFloat(this Queue<string> queue) => queue.DequeueText() is var item && TextRecordParsing.TryParse(item, out float number)
        ? number : throw new FormatException($"\"{item}\" is no number.");

    public static bool DequeueBool(this Queue<string> queue) => bool.Parse(queue.DequeueText());

    public static Vector3 DequeueVector3(this Queue<string> queue) => new(queue.DequeueFloat(), queue.DequeueFloat(), queue.DequeueFloat());

    public static Quaternion DequeueQuaternion(this Queue<string> queue) => new(queue.DequeueVector3(), queue.DequeueFloat());
}
