namespace Vemlo;

/// <summary>
/// Dates of the record, as the player's wall clock showed them. They belong to no time zone: a training on a Monday in Tokyo stays
/// one on that Monday, wherever the player travels.
/// </summary>
static class SavedDate
{
    public static long Pack(DateTime date) => DateTime.SpecifyKind(date, DateTimeKind.Unspecified).ToBinary();

    /// <returns>The earliest date when the number is none.</returns>
    public static DateTime Read(long packed)
    {
        try
        {
            // Earlier games packed their time zone, too.
            return DateTime.SpecifyKind(DateTime.FromBinary(packed), DateTimeKind.Unspecified);
        }
        catch (ArgumentException)
        {
            return default;
        }
    }
}
