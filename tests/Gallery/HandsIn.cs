/*
 * Stands men in a ring and pulls their hands to marked points by inverse kinematics. Build gathers
 * the men, lets Write produce markup with the marks and two hand settings per man, and starts the
 * reaching on what is instantiated from it. A man's index in the list of ids ties this together:
 * it gives his place in Stand, names his marks and serves as his CharacterIndex. A callback
 * circles the camera round the ring.
 */
using System.Globalization;
using System.Text;
using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// "--who 15,24,9,51": before a show, men in a ring lay their right hands on each other and the left ones on their neighbour's shoulder, whatever
/// their sizes. The pile rises and sinks with the one on top; who wears a headset listens to it.
/// </summary>
public sealed class HandsIn : StageExhibit
{
    public override string About => "Four men of any size in a ring, with a pile of hands in the middle.";

    const float Length = 6, Radius = .47f, PileHeight = 1.04f, Wrist = .12f, Palm = .035f;

    public override async Task Build()
    {
        string[] who = (Option("--who") ?? "15,24,9,51").Split(',');
        await OpenStage(int.Parse(who[0]), $"motions/idle_{who[0]}_1", LiveSceneType.Training);
        var men = await Gather([.. who.Select(id => (int.Parse(id), $"idle_{id}_1"))]);
        // Write asks the character manager for each man's view, so the men must be gathered
        // before.
        var ring = new Template(Write(men.Length), "ring").Instantiate();
        LetReach(ring, new() { IsEnabled = true, TargetRotationWeight = 0 }, Length, ease: .8);
        for (int i = 0; i < men.Length; i++) men[i].SetPlace(Stand(i, men.Length), Turn.Look(-Stand(i, men.Length)));
        AfterShow(() =>
        {
            // 12 degrees a second make one round in 30 seconds. Looking back along way keeps the
            // point 1.15 above the middle in the centre of the picture.
            var way = Vector3.Transform(new Vector3(0, 1.1f, 2.9f), Turn.FromAngles(0, (float)Time.Now * 12, 0));
            LiveApplication.Instance.MainCamera.FieldOfView = 38;
            LiveApplication.Instance.MainCamera.Transform.SetPlace(way + new Vector3(0, 1.15f, 0), Turn.Look(-way));
        });
    }

    /// <summary>
    /// Man 0 stands at z = -Radius and the others follow at equal angles, 90 degrees for four. The
    /// ring lies around the origin, so the negated place is also the direction to the middle.
    /// </summary>
    static Vector3 Stand(int man, int count) => Vector3.Transform(-Vector3.UnitZ * Radius, Turn.FromAngles(0, man * 360f / count, 0));

    /// <summary>Where hands are among men of the usual size.</summary>
    static string Write(int count)
    {
        var text = new StringBuilder("<Object>");
        string pile = "";
        for (int i = 0; i < count; i++)
        {
            int next = (i + 1) % count;
            // Men face the middle, so outwards is behind the neighbour. Taking that part out of
            // own - other leaves the sideways direction towards this man: with own (0, 0, -1) and
            // other (1, 0, 0), (-1, 0, -1) becomes (0, 0, -1).
            Vector3 own = Stand(i, count), other = Stand(next, count), behind = other.Normal();
            // To the neighbour's own side: the shoulder that is nearer.
            var aside = (own - other - behind * Vector3.Dot(own - other, behind)).Normal();
            Mark($"stand{i}", own);
            // Later men lie higher, four of them at 1.04, 1.075, 1.11 and 1.145, each hand Wrist
            // away from the middle on its owner's side.
            Mark($"pile{i}", own.Normal() * Wrist + new Vector3(0, PileHeight + i * Palm, 0));
            Mark($"shoulder{i}", other + behind * .06f + aside * .25f + new Vector3(0, 1.46f, 0));
            Mark($"ear{i}", own + new Vector3(0, 1.585f, 0));
            Mark($"listen{i}", own + (other - own).Normal() * .1f - own.Normal() * .08f + new Vector3(0, 1.54f, 0));
            pile += $"<CharacterData CharacterIndex='{i}' BodyType='RightHand' TargetPosition='#pile{i}' />";
        }
        // This needs a second loop: every right hand gets the whole pile, which is complete only
        // after the first.
        for (int i = 0; i < count; i++)
        {
            int next = (i + 1) % count;
            Hand(i, "RightHand",
                $"<CharacterIKSettingHandVerticalGathering> <_characterDatas> {pile} </_characterDatas> </CharacterIKSettingHandVerticalGathering>");
            Hand(i, "LeftHand", LiveCharacterManager.Instance.GetCharacterView(i)!.IntercomTarget != null
                ? $"<CharacterIKSettingIntercom _normalSizeHandPosition='#listen{i}' _normalSizeIntercomPosition='#ear{i}' />"
                : $"<CharacterIKSettingHandPosition _positionType='OtherCharacter' _otherCharacterIndex='{next}' _otherCharacterNormalSizeBasePosition='#stand{next}' _normalSizeHandPosition='#shoulder{i}' _normalSizeTargetPosition='#shoulder{i}' />");
        }
        return text.Append("</Object>").ToString();

        // The invariant culture keeps the decimal point; a decimal comma would mix with the commas
        // between the coordinates.
        void Mark(string id, Vector3 p) =>
            text.Append(CultureInfo.InvariantCulture, $"<Object id='{id}' LocalPosition='{p.X:0.###}, {p.Y:0.###}, {p.Z:0.###}' />");

        void Hand(int man, string hand, string setting) => text.Append(CultureInfo.InvariantCulture,
            $"<Object> <CharacterIK CharacterIndex='{man}' BodyType='{hand}'> <_characterIKSettings> {setting} </_characterIKSettings> </CharacterIK> </Object>");
    }
}
