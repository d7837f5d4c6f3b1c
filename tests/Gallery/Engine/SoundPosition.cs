/*
 * Plays one sound and shows how far it has got. Build makes the page, waits for the bank, hands
 * cue, bank and views to the nested Dial and ties the buttons to its player. Dial reads the
 * player's time in every frame, and it owns player and bank: both are given up when it is
 * destroyed.
 */
using R3;

namespace Gallery;

public sealed class SoundPosition : EngineExhibit
{
    public override string About => "A player of one sound. The gauge shows what is being heard at this moment, not what was mixed.";

    public override async Task Build()
    {
        var page = Show("""
            <Image name="Gauge" at="M-450,260 900x40" sprite="bar.yellow" fillAmount="0" />
            <Text name="Time" at="M-300,130 600x110" fontSize="84" weight="900" align="0.5,0.5" paint="white" />
            <Button kind="yellow" icon="play" text="play" at="M-310,380 300x110" /> <Button kind="white" icon="stop" text="stop" at="M10,380 300x110" />
            """);
        var bank = SoundBank.Register("gallery", "Sound/Builtin/SystemSE/splash.scb");
        // The cues are read below, so loading must be over first. Any status but Loading ends the
        // wait.
        await Frames.Until(() => bank.Status != BankStatus.Loading);
        // This is the nested Dial, which hides the one in Gallery. Its fields are filled without
        // an await in between, because OnUpdate needs all of them.
        var dial = page.Add<Dial>();
        (dial.Gauge, dial.Time) = (page.Transform.Find("Gauge")!.Object.Get<Image>()!, page.Transform.Find("Time")!.Object.Get<Text>()!);
        (dial.Bank, dial.Player.Cue) = (bank, bank.Cues[0]);
        var buttons = page.FindAll<ButtonView>();
        // Buttons are told apart by their order in the markup: play first, then stop.
        buttons[0].OnClickObservable.Subscribe(_ => dial.Player.Start());
        buttons[1].OnClickObservable.Subscribe(_ => dial.Player.Stop());
        dial.Player.Start();
    }

    sealed class Dial : Component
    {
        public readonly CuePlayer Player = new();
        public SoundBank Bank = null!;
        public Image Gauge = null!;
        public Text Time = null!;

        protected override void OnUpdate()
        {
            // The share of the cue's length: 1.2 of 4.8 seconds fills a quarter.
            Gauge.FillAmount = (float)(Player.Time / Player.Cue!.Length);
            Time.Value = $"{Player.Time:0.0} s";
        }

        protected override void OnDestroyed()
        {
            // The player goes first, as its cue belongs to the bank.
            Player.Dispose();
            Bank.Release();
        }
    }
}
