/*
 * Shows the list of server addresses and returns the one to use. SelectHostNameAsync loads the
 * setting, shows it in the view and waits until the dialog closes by use or by cancel. Rows are
 * numbered through, built-in addresses first and editable ones after them, and this position is
 * what the load button reports and what usingSettingIndex stores. View and presenter share one
 * HostNameSetting object: typing changes it directly, and only Save stores it.
 */
namespace Vemlo;

/// <summary>Lets the makers of the game choose the game server that it talks to.</summary>
public sealed class HostNameSettingDialogPresenter : DialogPresenter<HostNameSettingDialogView>
{
    HostNameSetting setting = HostNameSetting.Load();
    /// <summary>
    /// Set only in OnClose, and so tells a cancel from the Close call in OnUse.
    /// </summary>
    bool canceled;

    /// <returns>The address in use; empty when the dialog was cancelled.</returns>
    public static async Task<string?> SelectHostNameAsync()
    {
        // With a fixed connection no dialog is made, and the stored address is returned straight
        // away.
        if (DebugSettings.Instance.ConnectionSettingFixed) return HostNameSetting.Load().GetCurrentAddress();
        using var dialog = new HostNameSettingDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.View.SetEntity(dialog.setting);
        dialog.SubscribeEventToTask(dialog.View.SaveButtonEvent, _ => dialog.OnSave());
        dialog.SubscribeEventToTask(dialog.View.ResetButtonEvent, _ => dialog.OnReset());
        dialog.SubscribeEventToTask(dialog.View.CancelButtonEvent, _ => dialog.OnClose());
        dialog.SubscribeEventToTask(dialog.View.LoadButtonEvent, dialog.OnUse);
        await dialog.ShowModalAsync();
        // Reads the setting from the field, because a reset while the dialog was open has put
        // another object there.
        return dialog.canceled ? "" : dialog.setting.GetCurrentAddress();
    }

    Task OnSave()
    {
        setting.Save();
        return GlobalDialogPresenter.ShowModalAsync("Remote address settings was saved.");
    }

    void OnReset()
    {
        HostNameSetting.Reset();
        // The new object has to reach both the field and the view. The rows write what is typed
        // into the object they were built with, while OnSave stores the one in the field.
        View.SetEntity(setting = HostNameSetting.Load());
    }

    void OnUse(int position)
    {
        setting.usingSettingIndex = position;
        // Saves the whole setting, so addresses typed before are stored along with the choice.
        setting.Save();
        Close();
    }

    protected override Task OnClose()
    {
        canceled = true;
        return base.OnClose();
    }
}

[TemplatePath("Templates/Dev/HostNameSettingDialogView")]
public sealed class HostNameSettingDialogView : StillDialogView
{
    [Authored] HostSettingItemView _itemTemplate = null!;
    [Authored] ButtonView _saveButton = null!, _resetButton = null!, _cancelButton = null!;
    readonly Subject<int> loadButtonSubject = new();
    readonly List<HostSettingItemView> itemViews = [];

    public Observable<Unit> SaveButtonEvent => _saveButton.OnClickObservable;
    public Observable<Unit> ResetButtonEvent => _resetButton.OnClickObservable;
    public Observable<Unit> CancelButtonEvent => _cancelButton.OnClickObservable;

    /// <summary>The position of the address to use.</summary>
    public Observable<int> LoadButtonEvent => loadButtonSubject;

    /// <summary>Lists the addresses that are built in, and then those that can be edited. What is typed goes into the setting at once.</summary>
    public void SetEntity(HostNameSetting setting)
    {
        // SetEntity runs again after a reset; without this the new rows would be added to the old
        // ones.
        foreach (var item in itemViews) item.Object.Destroy();
        itemViews.Clear();
        int builtIn = HostNameSetting.readOnlyAddresses.Length;
        for (int i = 0; i < builtIn + HostNameSetting.EditableAddresses; i++)
        {
            // The lambdas below run long after the loop. They would all see the last value of i,
            // as a for loop has one variable for its whole run, so each row gets its own copy.
            int position = i;
            var item = _itemTemplate.Object.Copy(_itemTemplate.Transform.Parent!).Get<HostSettingItemView>()!;
            item.Object.Active = true;
            item.Initialize(setting.GetAddress(i) ?? "", i >= builtIn, i >= builtIn && i == setting.usingSettingIndex);
            // Editable addresses are counted from 0 in their own array: with three built in,
            // position 4 is remoteAddresses[1]. For a built-in row the index would be negative,
            // but its field takes no input.
            item.InputFieldEvent.Subscribe(address => setting.remoteAddresses[position - builtIn] = address);
            item.LoadButtonEvent.Subscribe(_ => loadButtonSubject.OnNext(position));
            itemViews.Add(item);
        }
    }
}

public sealed class HostSettingItemView : View
{
    [Authored] TextField _field = null!;
    /// <summary>Marks the address in use.</summary>
    [Authored] SceneObject _indicator = null!;
    [Authored] ButtonView _loadButton = null!;
    readonly Subject<string> inputFieldSubject = new();

    public Observable<string> InputFieldEvent => inputFieldSubject;
    public Observable<Unit> LoadButtonEvent => _loadButton.OnClickObservable;

    public void Initialize(string host, bool isEditable, bool isInUse)
    {
        // The text goes in silently and before the handler is attached, so filling the row isn't
        // reported as an edit.
        _field.SetSilently(host);
        _field.IsInteractable = isEditable;
        _field.Changed += inputFieldSubject.OnNext;
        _indicator.Active = isInUse;
    }
}
