namespace Vemlo;

/// <summary>One line of a talk. Lines play in the order of their ids.</summary>
/// <param name="Label">Where jumps and choices lead to.</param>
/// <param name="AfterFunctionKey">What happens after the line.</param>
[MasterTable("talk_paragraphs")]
public sealed record TalkParagraph(
    long Id = 0,
    long TalkId = 0,
    string? Label = null,
    string? Command = null,
    string? Arg1 = null,
    string? Arg2 = null,
    string? Arg3 = null,
    string? Speaker = null,
    string? Message = null,
    string? Motion = null,
    string? AfterFunctionKey = null,
    string? AudioPath = null);
