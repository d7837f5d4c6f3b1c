/*
 * Holds the commands of which a script consists, each carrying its arguments from the script line.
 * Start does the work or begins it, and its status tells whether the command is done, has failed
 * or needs Update in later frames. Only waiting and dialog take longer than Start: the first
 * counts down its own time, the second watches the GUI's waiting flag.
 */
using Tavit.LipSyncPlaybackTest;

namespace Tavit.SimpleScripting;

public enum CommandStatus
{
    /// <summary>Ends the script.</summary>
    Error = 0,
    Completed = 1,
    /// <summary>It wants to be asked again in the next frame.</summary>
    Incomplete = 2,
}

public interface ISimpleScriptCommand
{
    string Name { get; }

    CommandStatus Start(SimpleScriptPlayer player);

    CommandStatus Update(SimpleScriptPlayer player, float deltaTime);

    CommandStatus Terminate(SimpleScriptPlayer player);
}

/// <summary>
/// Each step completes by default, so a command that is done at once overrides only Start.
/// </summary>
public abstract class SimpleScriptCommand(string name) : ISimpleScriptCommand
{
    public string Name => name;

    public virtual CommandStatus Start(SimpleScriptPlayer player) => CommandStatus.Completed;

    public virtual CommandStatus Update(SimpleScriptPlayer player, float deltaTime) => CommandStatus.Completed;

    public virtual CommandStatus Terminate(SimpleScriptPlayer player) => CommandStatus.Completed;

    public override string ToString() => name;

    private protected static CommandStatus Do(BodyAnimator? body, Action<BodyAnimator> action)
    {
        // Callers pass null both for an unknown character and for one without a body, so either is
        // an error. Completed means that the action was called, not that an animation has ended.
        if (body == null) return CommandStatus.Error;
        action(body);
        return CommandStatus.Completed;
    }
}

public sealed class WaitForTimeCommand(float duration) : SimpleScriptCommand(CommandName)
{
    /// <summary>
    /// ScriptLoader uses this constant as its lookup key, so changing it changes what scripts must
    /// write.
    /// </summary>
    public const string CommandName = "Wait";
    float timeRemaining;

    /// <summary>Seconds.</summary>
    public float Duration => duration;

    public override CommandStatus Start(SimpleScriptPlayer player) => Check(duration);

    public override CommandStatus Update(SimpleScriptPlayer player, float deltaTime) => Check(timeRemaining - deltaTime);

    /// <summary>
    /// Stores the rest and judges it in one step. With 0.5 seconds and frames of 0.2 the rest goes
    /// 0.3, 0.1, -0.1, and the third Update completes; a duration of zero or less completes in
    /// Start.
    /// </summary>
    CommandStatus Check(float remaining) => (timeRemaining = remaining) <= 0 ? CommandStatus.Completed : CommandStatus.Incomplete;
}

public sealed class PlayAnimationCommand(string characterName, string animationName) : SimpleScriptCommand(CommandName)
{
    public const string CommandName = "PlayAnimation";

    public string CharacterName => characterName;

    public string AnimationName => animationName;

    public override CommandStatus Start(SimpleScriptPlayer player) =>
        Do(player.FindCharacter(characterName)?.bodyAnimator, body => body.PlayAnimation(animationName));
}

public sealed class StopAnimationCommand(string characterName) : SimpleScriptCommand(CommandName)
{
    public const string CommandName = "StopAnimation";

    public string CharacterName => characterName;

    public override CommandStatus Start(SimpleScriptPlayer player) => Do(player.FindCharacter(characterName)?.bodyAnimator, body => body.StopAnimation());
}

/// <summary>A character says something, and the script waits until it has been read.</summary>
public sealed class ShowDialogCommand(string characterName, string voiceName, string dialogText) : SimpleScriptCommand(CommandName)
{
    public const string CommandName = "Dialog";

    public string CharacterName => characterName;

    public string VoiceName => voiceName;

    public string DialogText => dialogText;

    public override CommandStatus Start(SimpleScriptPlayer player)
    {
        // The speaker needs a body animator too, although only the voice is used here.
        if (player.FindCharacter(characterName) is not { bodyAnimator: not null, voicePlayer: { } voice } speaker) return CommandStatus.Error;
        voice.PlayAudio(voiceName);
        player.GUI.SpeakerName = speaker.displayName;
        player.GUI.SetText(dialogText);
        // SetText has just set the GUI waiting, and Update polls that flag until the reader goes
        // on.
        return CommandStatus.Incomplete;
    }

    public override CommandStatus Update(SimpleScriptPlayer player, float deltaTime) =>
        player.GUI.IsWaiting ? CommandStatus.Incomplete : CommandStatus.Completed;

    public override CommandStatus Terminate(SimpleScriptPlayer player)
    {
        // Clears the flag even if the reader hasn't gone on, so the box doesn't keep waiting for a
        // line that is over.
        player.GUI.SetWaiting(false);
        return CommandStatus.Completed;
    }
}

public sealed class HideDialogCommand() : SimpleScriptCommand(CommandName)
{
    public const string CommandName = "HideDialog";

    public override CommandStatus Start(SimpleScriptPlayer player)
    {
        // A finished dialog leaves its box on screen; this takes it away until the next SetText
        // shows it again.
        player.GUI.IsVisible = false;
        return CommandStatus.Completed;
    }
}
