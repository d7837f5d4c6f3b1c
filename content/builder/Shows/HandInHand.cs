using System.Globalization;
using System.Text;
using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>
/// A row of performers, hand in hand. Where the movement brings two hands near each other, there they meet; taller and smaller ones
/// reach down or up to the same point.
/// </summary>
/// <param name="row">Their places in the cast, from one end to the other.</param>
/// <param name="handOf">Where a performer's hand is at a second, all having the usual size.</param>
sealed class HandInHand(int[] row, double seconds, Func<int, double, CharacterBodyType, Vector3> handOf)
{
    /// <summary>Metres from one to the next.</summary>
    public const float Spacing = .82f;

    /// <summary>Metres from where two palms touch to each wrist.</summary>
    const float Wrist = .035f;
    const int Rate = 60;
    const double Ease = .5;

    /// <summary>The meeting points, one for each two neighbours.</summary>
    public AnimationClip ToClip() => new()
    {
        Name = "Hands", Length = (float)seconds, Poses = [.. Enumerable.Range(0, row.Length - 1).Select(pair => new PoseTrack($"Meeting {pair}", Rate)
        {
            Positions = [.. Enumerable.Range(0, (int)(seconds * Rate) + 1).Select(i => Meet(pair, (double)i / Rate))],
        })],
    };

    Vector3 Meet(int pair, double time) =>
        (handOf(row[pair], time, CharacterBodyType.RightHand) + handOf(row[pair + 1], time, CharacterBodyType.LeftHand)) / 2;

    /// <param name="ways">What the clip of their meeting points is called.</param>
    public string ToMarkup(string id, string ways)
    {
        StringBuilder links = new(), hands = new();
        var meetings = new AnimationTrack { Name = "Ways" };
        meetings.Play(0, seconds, ways);
        List<Track> tracks = [meetings];
        Link("Ways", "");
        for (int pair = 0; pair + 1 < row.Length; pair++)
        {
            hands.Append(CultureInfo.InvariantCulture, $"""
                <Object id="meeting{pair}" name="Meeting {pair}">
                  <Object id="wrist{pair}R" LocalPosition="{-Wrist},0,0" /> <Object id="wrist{pair}L" LocalPosition="{Wrist},0,0" />
                </Object>
                """);
            string both = Data(row[pair], pair, "Right") + Data(row[pair + 1], pair, "Left");
            Reach(row[pair], "Right", both);
            Reach(row[pair + 1], "Left", both);
        }
        return $"""
            <Object id="{id}" name="Hands">
              <Animator />
              <LiveTimelineBindingDatabase>
                <_timelineBindingAsset> <BindingLinks> {links} </BindingLinks> </_timelineBindingAsset>
              </LiveTimelineBindingDatabase>
              <Object name="Reach"> <Director playsOnLoad="false"> <asset> {Markup.WriteBriefly(new TimelineAsset(tracks))} </asset> </Director> </Object>
              {hands}
            </Object>
            """;

        static string Data(int who, int pair, string side) =>
            $"""<CharacterData CharacterIndex="{who}" BodyType="{side}Hand" TargetPosition="#meeting{pair}" HandPosition="#wrist{pair}{side[0]}" />""";

        void Link(string track, string path) => links.Append($"""<BindingLink TrackId="{track}" ObjectPath="/Section/Hands{path}" />""");

        void Reach(int who, string side, string both)
        {
            string name = $"{side} hand {who}";
            Link(name, "/" + name);
            var reach = new LiveCharacterIKTimelineTrack { Name = name };
            reach.AddExactly(0, seconds, new LiveCharacterIKTimelineClip { IsEnabled = true }).EaseIn = Ease;
            tracks.Add(reach);
            hands.Append($"""
                <Object name="{name}"> <CharacterIK CharacterIndex="{who}" BodyType="{side}Hand"> <_characterIKSettings>
                  <CharacterIKSettingStandard _settingType="HandShake"> <_characterDatas> {both} </_characterDatas> </CharacterIKSettingStandard>
                </_characterIKSettings> </CharacterIK> </Object>
                """);
        }
    }
}
