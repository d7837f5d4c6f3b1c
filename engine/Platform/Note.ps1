# Shows a note beside the clock for a while. The words come as arguments, so nothing in them is ever run.
param([string]$title, [string]$text)
Add-Type -AssemblyName System.Windows.Forms, System.Drawing
$note = New-Object System.Windows.Forms.NotifyIcon
$note.Icon = [System.Drawing.SystemIcons]::Information
$note.Visible = $true
$note.ShowBalloonTip(10000, $title, $text, [System.Windows.Forms.ToolTipIcon]::None)
Start-Sleep -Seconds 10
$note.Dispose()
