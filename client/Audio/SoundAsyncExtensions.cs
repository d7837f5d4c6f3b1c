using System.Runtime.CompilerServices;

namespace DALU2;

public static class SoundAsyncExtensions
{
    /// <summary>Lets the loading of a bank be awaited.</summary>
    public static CueSheetAwaiter GetAwaiter(this SoundBank bank) => new(bank);

    public readonly struct CueSheetAwaiter(SoundBank bank) : ICriticalNotifyCompletion
    {
        public bool IsCompleted => bank.Status != BankStatus.Loading;

        /// <exception cref="CueSheetLoadFailedException"/>
        public void GetResult()
        {
            if (bank.Status == BankStatus.Error)
                throw new CueSheetLoadFailedException($"CueSheet Load Failed. (SCBFile = \"{bank.File}\", SWBFile = \"{bank.WaveFile}\")");
        }

        public void OnCompleted(Action continuation) => Wait(bank, continuation).Forget();

        public void UnsafeOnCompleted(Action continuation) => OnCompleted(continuation);

        static async Task Wait(SoundBank bank, Action continuation)
        {
            await Frames.Until(() => bank.Status != BankStatus.Loading);
            continuation();
        }
    }
}
