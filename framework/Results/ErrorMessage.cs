/*
 * Holds the Japanese texts for failures as compile-time constants. The asset exceptions take
 * theirs as their message, and a transition result without a server response takes the generic
 * one.
 */
namespace DaluFramework;

/// <summary>What the player reads when something fails.</summary>
public static class ErrorMessage
{
    public const string GenericErrorMessage = "エラーが発生しました";
    public const string NetworkErrorMessage = "ネットワークに接続できません";
    public const string RequestTimeoutErrorMessage = "サーバーへの接続に失敗しました。電波状況が良いところで再度お試しください";
    public const string SerializationErrorMessage = "予期せぬエラーが発生しました";
    public const string CatalogLoadFailedErrorMessage = "データのロードに失敗しました。\n通信環境の良い場所で再度お試しください。";
    public const string CacheDeleteFailedErrorMessage = "キャッシュの削除に失敗しました。\nアプリ再起動後に再度お試しください。";
    public const string AssetLoadFailedErrorMessage = "アセットのロードに失敗しました。\n通信環境の良い場所で再度お試しください。";
    public const string AssetLoadTimeoutErrorMessage = "アセットのロード中にタイムアウトが発生しました。\n通信環境の良い場所で再度お試しください。";
    /// <summary>
    /// This and the next two are aliases: a new wording of the asset text changes them all.
    /// </summary>
    public const string FileDownloaderFailedErrorMessage = AssetLoadFailedErrorMessage;
    public const string CueSheetLoadFailedErrorMessage = AssetLoadFailedErrorMessage;
    public const string ChartLoadFailedErrorMessage = AssetLoadFailedErrorMessage;
    public const string DiskFullErrorMessage = "ディスクの空きが足りません。\n空きを作ってから、もう一度お試しください。";
    public const string DiskLockedErrorMessage = "ディスクに書き込めません。\n保存先の権限を確かめてから、もう一度お試しください。";
    public const string DamagedGameErrorMessage = "ゲームのファイルが壊れています。\nゲームを起動し直すか、入れ直してください。";
    /// <summary>
    /// Reads the same as SerializationErrorMessage but is a literal of its own, so a change to one
    /// leaves the other as it was.
    /// </summary>
    public const string UnknownErrorMessage = "予期せぬエラーが発生しました";
}
