using Content;
using Content.Costumes;
using DaluFramework;
using DALU2;
using DALU2.Live;
using Engine;
using R3;
using Tavit;
using Vemlo;

namespace Gallery;

/// <summary>
/// "--who 51 --motion jumpingjack_2": tune how his hair swings while he dances; the wheel turns him. What is saved is his from the next build of
/// the content on.
/// </summary>
public sealed class HairSalon : StageExhibit
{
    public override string About => "An instructor's hair, tuned while he dances and saved for the game.";

    static readonly string[] Numbers = ["strength", "damping", "gravity", "bounce", "windInfluence"];

    readonly List<Action> dials = [];

    public override async Task Build()
    {
        int who = int.Parse(Option("--who") ?? "51");
        var stage = await OpenStage(who, $"motions/{Option("--motion") ?? "jumpingjack_2"}", LiveSceneType.Training);
        var man = stage.CurrentCharacterAnimator!.Object;
        Watch(man.Transform);
        var parts = man.Get<SpringManager>()!.springBones.GroupBy(bone => HairSprings.PartOf(bone.Object.Name)).ToArray();

        string titles = string.Concat(Numbers.Select((number, i) => $"<Text at='{110 + i * 205},10 190x36' text='{number}' fontSize='22' weight='900' />"));
        string rows = string.Concat(parts.Select((part, row) => $"<Text at='24,{46 + row * 46} 80x44' text='{part.Key}' fontSize='22' weight='900' />"
            + string.Concat(Numbers.Select((_, i) => $"<NumberSlider at='{110 + i * 205},{46 + row * 46} 130x44' /> <Text name='Value' at='{248 + i * 205},{46 + row * 46} 60x44' fontSize='20' />"))));
        var desk = new Template($"""
            <Box fill="0"> <InterfaceLayer />
              <Image at="20,B{70 + parts.Length * 46} 1294x{56 + parts.Length * 46}" sprite="sheet"> {titles} {rows}
                <Button name="Save" at="R146,10 130x{(36 + parts.Length * 46) / 2 - 4}" text="save" type="22" />
                <Button name="Load" at="R146,B{(36 + parts.Length * 46) / 2 + 6} 130x{(36 + parts.Length * 46) / 2 - 4}" kind="slate" text="load" type="22" />
              </Image>
            </Box>
            """, "hair salon").Instantiate();
        var (sliders, values) = (desk.FindAll<Slider>(), desk.FindAll<Text>().Where(text => text.Object.Name == "Value").ToArray());
        for (int i = 0; i < sliders.Count; i++)
            Connect(sliders[i], values[i], [.. parts[i / Numbers.Length]], AuthoredMember.Find(typeof(SpringBone), Numbers[i % Numbers.Length])!);

        string file = Repository.PathOf(CostumeRoom.RigOf(who));
        desk.Transform.Find("Image/Save")!.Object.Get<ButtonView>()!.OnClickObservable.Subscribe(_ =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, DynamicsSetup.BuildDynamicsSetupString(man));
        });
        desk.Transform.Find("Image/Load")!.Object.Get<ButtonView>()!.OnClickObservable.Subscribe(_ =>
        {
            if (!File.Exists(file) || !DynamicsSetup.BuildFromRecordText(man, File.ReadAllText(file))) return;
            foreach (var show in dials) show();
        });
    }

    /// <summary>From near by, and from all sides.</summary>
    static void Watch(Transform man)
    {
        float turn = 30;
        EachFrame(() =>
        {
            foreach (var input in Input.Events)
                if (input.Kind == InputKind.Wheel) turn += input.Position.Y * 15;
            man.LocalRotation = Turn.FromAngles(0, turn, 0);
            var camera = LiveApplication.Instance.MainCamera;
            camera.FieldOfView = 30;
            camera.Transform.SetPlace(new(0, 1.35f, 2.6f), Turn.FromAngles(0, 180, 0));
        });
    }

    /// <summary>The slider reaches from 0 to three times what the bones have now.</summary>
    void Connect(Slider slider, Text value, SpringBone[] bones, AuthoredMember number)
    {
        slider.Maximum = Now() is > 0 and var now ? now * 3 : 1;
        Show();
        dials.Add(Show);
        slider.Changed += wanted =>
        {
            foreach (var bone in bones)
            {
                number.Set(bone, wanted);
                bone.CacheDampingCoefficient();
            }
            Show();
        };

        float Now() => (float)number.Get(bones[0])!;

        void Show()
        {
            slider.SetSilently(Now());
            value.Value = $"{Now():G4}";
        }
    }
}
