using System.Diagnostics.CodeAnalysis;
using Tavit.LipSyncPlaybackTest;

namespace Tavit.SimpleScripting;

/// <summary>A character of a script, under the name of its object.</summary>
public sealed class SimpleScriptCharacter
{
    /// <summary>As the player reads it.</summary>
    [Authored] public string displayName = "";
    [Authored] public SceneObject? characterRoot;
    [Authored] public BodyAnimator? bodyAnimator;
    [Authored] public SoundSourceAudioPlayer? voicePlayer;

    public string Name => characterRoot?.Name ?? "";

    public override string ToString() => Name;
}

/// <summary>Plays a script from its first line to its last; a click on the end begins it anew. See <see cref="ScriptLoader"/> for how one is written.</summary>
public sealed class SimpleScriptPlayer : Component
{
    /// <summary>What completes at once could otherwise hold the frame for ever.</summary>
    const int MostCommandsPerFrame = 100;

    [Authored] public string scriptAsset = "";
    [Authored] public SimpleScriptCharacter[] characters = [];
    [Authored] SimpleScriptGUI gui = new();

    Dictionary<string, SimpleScriptCharacter>? characterMap;
    List<ISimpleScriptCommand>? scriptCommands;
    ISimpleScriptCommand? activeCommand;
    int nextCommandIndex;

    public SimpleScriptGUI GUI => gui;

    /// <summary>The script couldn't be read, or one of its commands failed; it goes no further.</summary>
    public bool HasError { get; set; }

    public bool IsComplete => !HasError && activeCommand == null && nextCommandIndex >= (scriptCommands?.Count ?? 0);

    public float DeltaTime => Time.Delta;

    /// <param name="characterName">Letter case doesn't count.</param>
    public bool TryFindCharacter(string characterName, [NotNullWhen(true)] out SimpleScriptCharacter? character) =>
        (character = FindCharacter(characterName)) != null;

    internal SimpleScriptCharacter? FindCharacter(string characterName) => characterMap?.GetValueOrDefault(characterName);

    protected override void OnStarted()
    {
        characterMap = new(StringComparer.OrdinalIgnoreCase);
        foreach (var character in characters) characterMap[character.Name] = character;
        try
        {
            scriptCommands = ScriptLoader.LoadScript(scriptAsset);
            Log.Info($"<b>{this}</b> : Starting script");
        }
        catch (ScriptException e)
        {
            (HasError, gui.Error) = (true, e.Message.Replace("<b>", "").Replace("</b>", ""));
        }
    }

    protected override void OnUpdate()
    {
        Step();
        gui.Update(DeltaTime);
        gui.Draw(this);
    }

    void Step()
    {
        if (HasError) return;
        if (IsComplete)
        {
            if (!Input.WasPressed || scriptCommands!.Count == 0) return;
            Log.Info($"<b>{this}</b> : Restarting script");
            nextCommandIndex = 0;
            // What they did last may be what comes first: then it begins anew.
            foreach (var character in characters) character.bodyAnimator?.StopAnimation();
        }
        if (activeCommand != null && !IsDone(activeCommand, activeCommand.Update(this, DeltaTime), "Active")) return;
        activeCommand = null;
        for (int started = 0; started < MostCommandsPerFrame && nextCommandIndex < scriptCommands!.Count; started++)
        {
            var command = scriptCommands[nextCommandIndex++];
            if (IsDone(command, command.Start(this), "New")) continue;
            activeCommand = command;
            return;
        }
    }

    bool IsDone(ISimpleScriptCommand command, CommandStatus status, string which)
    {
        if (status == CommandStatus.Error)
        {
            Log.Error($"<b>{this}</b> : Script execution error! {which} command: {command.Name}");
            (HasError, gui.Error) = (true, $"{command.Name}: {nextCommandIndex}");
        }
        return status == CommandStatus.Completed;
    }
}
