namespace DaluFramework;

public sealed class CatalogLoadFailedException(string message, Exception? inner = null) : Exception(message, inner);

public sealed class CacheDeleteFailedException(string message, Exception? inner = null) : Exception(message, inner);

public sealed class FileDownloadFailedException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>Reports the text for the player; what it was made with stays with the inner exception.</summary>
public sealed class AssetLoadFailedException(string message, Exception? inner = null)
    : Exception(ErrorMessage.AssetLoadFailedErrorMessage, inner ?? new Exception(message));

/// <inheritdoc cref="AssetLoadFailedException"/>
public sealed class AssetLoadTimeoutException(string message, Exception? inner = null)
    : Exception(ErrorMessage.AssetLoadTimeoutErrorMessage, inner ?? new Exception(message));
