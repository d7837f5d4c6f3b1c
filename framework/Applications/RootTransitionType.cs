namespace DaluFramework;

/// <summary>How the loading overlay of a switch looks; there is one look so far.</summary>
public enum RootTransitionType { Default = 0, ProgressBar = 1 }
