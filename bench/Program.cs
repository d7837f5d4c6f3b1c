using Bench.App;
using BenchmarkDotNet.Running;

// "dotnet run -c Release --project bench -- --filter '*Picture*'"; without a filter it asks which ones to run. "-- start" starts the whole game.
switch (args)
{
    case ["start"]: StartTime.Measure(); break;
    case ["start", "once"]: StartTime.Once(); break;
    default: BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args); break;
}
