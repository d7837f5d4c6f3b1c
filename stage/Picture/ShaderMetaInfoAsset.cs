namespace DALU2.Live;

/// <summary>Which keywords of a shader exclude each other, and what is usual: lists of combinations name only what differs.</summary>
public sealed class ShaderMetaInfoAsset : DataAsset
{
    public sealed class ShaderKeywordEnum
    {
        /// <summary>None of them may be on.</summary>
        [Authored] public bool AllowEmpty;
        /// <summary>The usual one first.</summary>
        [Authored] public string[] Keywords = [];
    }

    [Authored] public List<ShaderKeywordEnum> KeywordEnums = [];

    /// <summary>For each group the place of the first keyword that belongs to it; -1 for none.</summary>
    /// <param name="correctMissingKeyword">Takes the usual one where a group needs one.</param>
    public int[] GetIndexArray(IReadOnlyList<string> keywords, bool correctMissingKeyword) => [.. KeywordEnums.Select(group =>
        keywords.Select(keyword => Array.IndexOf(group.Keywords, keyword)).FirstOrDefault(i => i >= 0, correctMissingKeyword && !group.AllowEmpty ? 0 : -1))];

    /// <summary>In the order of the groups.</summary>
    public string[] IndexArrayToSortedKeywords(IReadOnlyList<int> indexArray) =>
        [.. indexArray.Index().Where(chosen => chosen.Item >= 0).Select(chosen => KeywordEnums[chosen.Index].Keywords[chosen.Item])];
}
