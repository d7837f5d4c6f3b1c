namespace DALU2.Live;

/// <summary>What can be done with a screen as a whole.</summary>
[Flags]
public enum ScreenViewCaps { None = 0, Grid = 1, ColorLimit = 2 }

/// <summary>What can be said about a film on a layer of a screen. No screen heeds all of it; the content's builder reports what is said in vain.</summary>
[Flags]
public enum TextureMovieCaps
{
    None = 0, BlendMode = 1, Color = 2, MixFrames = 4, CellTransform = 8, CellLoop = 16, IntegralLoop = 32, LookupTable = 64, UvSource = 128,
}

/// <summary>The same for a still picture,</summary>
[Flags]
public enum UvAnimationCaps { None = 0, BlendMode = 1, Color = 2, UvSource = 4 }

/// <summary>and for what a camera sees.</summary>
[Flags]
public enum CameraScreenCaps { None = 0, Color = 1, BlendMode = 2, UvSource = 4 }
