using System.Diagnostics;

namespace Content.Words;

/// <summary>Calls other programs.</summary>
static class Programs
{
    /// <exception cref="InvalidOperationException">The program complained.</exception>
    public static void Call(string program, ReadOnlySpan<byte> input, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardInput = true, RedirectStandardError = true })!;
        process.StandardInput.BaseStream.Write(input);
        process.StandardInput.Close();
        string complaint = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"{program} failed: {complaint}");
    }
}
