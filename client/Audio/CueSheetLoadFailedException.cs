/*
 * Lets callers tell a sound that can't be played from a failed download, which can carry its
 * cause.
 */
namespace DALU2;

public sealed class CueSheetLoadFailedException(string message) : Exception(message);

public sealed class AudioDownloadFailedException(string message, Exception? inner = null) : Exception(message, inner);
