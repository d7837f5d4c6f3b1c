using BenchmarkDotNet.Running;

// "dotnet run -c Release --project bench -- --filter '*Picture*'"; without a filter it asks which ones to run.
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
