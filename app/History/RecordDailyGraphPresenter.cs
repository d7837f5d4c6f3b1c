namespace Vemlo;

/// <summary>A page without content yet; nothing leads to it.</summary>
public sealed class RecordDailyGraphPresenter : RecordNavigatedPresenter<RecordDailyGraphView>;

[TemplatePath("UI/Templates/Record/RecordDailyGraphView"), CommonNavigatedPresenter(typeof(RecordDailyGraphPresenter))]
public sealed class RecordDailyGraphView : RecordNavigatedView;
