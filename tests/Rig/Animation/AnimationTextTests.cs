/*
 * Checks how face, part and camera animations are read from text and what value they give at a
 * time or frame. Read makes an empty animation, feeds it the text and turns a refusal into null.
 * Morph, Visible and Camera hold one motion as plain text, Json writes the same motion as a
 * document, and Generations lines up these forms for one shared test. The other tests take the
 * edges: ends of clips, broken words, lone keys, rounding to frames and null lists.
 */
using Tavit.Legacy;

namespace Tests.Rig;

public sealed class AnimationTextTests
{
    // A smile grows for a second, a cup is there for as long, and a camera that looks to the side moves 6 metres ahead in two.
    const string Morph = """name "tea" duration 60 frameRate 30 objs 1 { "the mouth" { morphTargets 1 { "smile" { weightAnimation 2 { 0 0 30 1 } } } }""";
    const string Visible = "PXN_VisibleAnim 1 60 30\ncup 2 0 1 30 0\n";
    /// <summary>
    /// Counted lists follow the header: two places (frame, x, y, z), one turn (frame, direction of
    /// view, up vector) and one field of view.
    /// </summary>
    const string Camera = "PXN_CameraAnim 1 60 30\n2\n0 0 0 0\n60 0 0 6\n1\n0 5 0 0 0 1 0\n1\n0 20\n";

    /// <summary>
    /// Version 2 has length and frame rate in each animation's block, version 3 once in the
    /// document, so a caller fills one slot and leaves the other empty. The 45 that ends the
    /// smile's values has no weight beside it and must not disturb the keys before it.
    /// </summary>
    static string Json(int version, string document, string block) => $$"""
        { "id": "HM_AnimData", "version": {{version}} {{document}},
          "blendShapeAnimation": { "id": "HM_BlendShapeAnim", "version": 2 {{block}},
            "shapes": [ { "name": "the mouth", "targetValues": [ { "name": "smile", "values": [0, 0, 30, 1, 45] } ] } ] },
          "visibleAnimation": { "id": "HM_VisibleAnim", "version": 2 {{block}}, "values": [ { "name": "cup", "values": [0, 1, 30, 0] } ] },
          "cameraAnimation": { "id": "HM_CameraAnim", "version": 1 {{block}}, "values": [ { "name": "camera1", "values": {
            "positionFrames": [0, 60], "position": [0, 0, 0, 0, 0, 6], "rotationFrames": [0], "rotation": [5, 0, 0, 0, 1, 0],
            "fieldOfViewFrames": [0], "fieldOfView": [20] } } ] } }
        """;

    public static TheoryData<string, string, string> Generations()
    {
        const string Length = """, "length": 60, "frameRate": 30""";
        // The container names the lengths of its three texts in characters and joins them after
        // the @ with nothing between, so a wrong length would cut a text in the wrong place.
        string second = Json(2, "", Length), third = Json(3, Length, ""),
            container = $"PXN_AnimData 1\r\n{Morph.Length}\n{Visible.Length}\n{Camera.Length}\n@{Morph}{Visible}{Camera}";
        return new() { { second, second, second }, { third, third, third }, { container, container, container }, { Morph, Visible, Camera } };
    }

    [Theory]
    [MemberData(nameof(Generations))]
    public void Every_generation_of_texts_says_the_same(string face, string parts, string camera)
    {
        var smile = Assert.Single(Read<MorphAnimation>(face)!.morphTargetAnimations);
        Assert.Equal(("the mouth", "smile"), (smile.baseObjectName, smile.targetName));
        Assert.Equal([0, .5f, 1, 1], new[] { -1, .5f, 1, 3 }.Select(smile.GetValueAt));

        var cup = Read<OnOffPartsAnimation>(parts)!;
        Assert.Equal(["cup"], cup.ChannelNames);
        // Parts switch without blending: .99 seconds is frame 29.7, still before the key at frame
        // 30.
        Assert.Equal([1, 1, 0], new[] { 0, .99f, 1 }.Select(time => cup.GetValueAtTime(0, time)));

        var way = Read<CharaCameraAnimation>(camera)!;
        Assert.Equal((2, 20, 0), (way.length, way.GetFieldOfViewAtTime(1), way.GetRollAtTime(1)));
        // It stays at its end.
        Assert.Equal([0, 1.5f, 6], new[] { 0, .5f, 2 }.Select(time => way.GetPositionAtTime(time).Z));
        // At second 1 the camera stands at z = 3. A look from there at the point (5, 0, 0) would
        // slant back, so plain +X shows that these numbers are a direction.
        Assert.True(Vector3.Distance(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, way.GetRotationAtTime(1))) < 1e-5f);
    }

    [Theory]
    // In floats, this end is a trifle later than the last frame.
    [InlineData(243, 0)]
    // The body's clip may end between two frames.
    [InlineData(131, .01f)]
    public void A_camera_stays_at_its_end(int frameCount, float longer)
    {
        // 243 / 30 is 8.1, which as a float times 30 comes out just above 243. Beginning a new
        // round there would put the camera back at z = 0.
        var way = Read<CharaCameraAnimation>($"PXN_CameraAnim 1 {frameCount} 30 2 0 0 0 0 {frameCount} 0 0 6 0 1 0 20")!;
        Assert.Equal(6, way.GetPositionAtTime(way.length + longer).Z);
    }

    /// <summary>
    /// The first text differs from a good one by a doubled space alone. Others promise three keys
    /// and hold two, have a frame rate of zero, or claim 90 characters where fewer follow.
    /// </summary>
    [Theory]
    [InlineData("PXN_VisibleAnim 1 60 30 cup 2 0 1  30 0")]
    [InlineData("PXN_VisibleAnim 1 60 30 cup 3 0 1 30 0")]
    [InlineData("PXN_VisibleAnim 1 60 30 cup many 0 1")]
    [InlineData("PXN_VisibleAnim 2 60 30 cup 1 0 1")]
    [InlineData("PXN_VisibleAnim 1 60 0 cup 1 0 1")]
    [InlineData("PXN_AnimData 1\n0\n90\n0\n@PXN_VisibleAnim 1 60 30")]
    [InlineData("""{ "id": "HM_AnimData", "version": 3, "visibleAnimation": { "id": "HM_VisibleAnim", "version": 2 } }""")]
    [InlineData("""{ "id": "HM_AnimData", "version": """)]
    [InlineData("""{ "id": "HM_AnimData", "version": 3, "visibleAnimation": { "id": "HM_VisibleAnim", "version": 2, "frameRate": 30, "values": [null] } }""")]
    [InlineData("")]
    public void A_broken_text_is_no_animation(string text) => Assert.Null(Read<OnOffPartsAnimation>(text));

    /// <summary>
    /// The replaced number is the smile's weight at frame 30, so a word that counts as 0 gives 0 at
    /// second 1, while a refused face gives null.
    /// </summary>
    [Theory]
    [InlineData("none", true)]
    [InlineData("1o", false)]
    public void Faces_may_have_a_word_in_place_of_a_number_but_no_broken_one(string weight, bool isFace) =>
        Assert.Equal(isFace ? 0 : null, Read<MorphAnimation>(Morph.Replace("30 1", $"30 {weight}"))?.morphTargetAnimations[0].GetValueAt(1));

    [Fact]
    public void A_key_that_is_alone_counts_in_three_ways()
    {
        var alone = new AnimationChannelFloat(new KeyFrame<float>(10, 1));
        // At 5, before the key at 10, the frame lookup takes the key's 1, the snapped one falls
        // back to the last argument, 0, and the interpolated one is halfway from that 0 to 1.
        Assert.Equal(
            (1, 0, .5f),
            (alone.GetValueAtFrame(5, 20, default, 0),
                alone.GetSnappedValueAtTime(5, 20, 1, 0), alone.GetInterpedValueAtTime(5, 20, 1, 0)));
        var two = new AnimationChannelFloat(new(5, 1), new(10, 3));
        // Nothing moves before the first and after the last key, and rounds begin anew.
        Assert.Equal([1, 2, 3, 3, 2], new[] { 2, 7.5f, 10, 20, 27.5f }.Select(time => two.GetInterpedValueAtTime(time, 20, 1, 0)));
        Assert.Equal([1, 1, 3, 1], new[] { 2, 9, 10, 29 }.Select(frame => two.GetValueAtFrame(frame, 20, CurveWrap.Loop, 0)));
        // Loose keys say nothing before the first one.
        KeyFrame<int>[] loose = [new(5, 1), new(10, 3)];
        Assert.Equal([0, 1, 3, 1], new[] { 2, 9, 10, 29 }.Select(frame => loose.GetValueAtFrame(frame, 20, CurveWrap.Loop, 0)));
        // Clamped to 9, frame 29 never reaches the key at 10, so the answer is 1 and not 3.
        Assert.Equal(1, loose.GetValueAtFrame(29, 9, CurveWrap.ClampForever, 0));
    }

    [Fact]
    public void A_part_appears_with_the_very_frame_of_its_key()
    {
        // 63 / 30f times 30 is about 62.999996 in floats. Cutting that down to a whole frame would
        // give 62 and show the part too late.
        const int Key = 63;
        var parts = Read<OnOffPartsAnimation>($"PXN_VisibleAnim 1 90 30 cup 2 0 0 {Key} 1")!;
        Assert.Equal((0, 1), (parts.GetValueAtTime(0, (Key - 1) / 30f), parts.GetValueAtTime(0, Key / 30f)));
    }

    [Fact]
    public void Null_is_nothing()
    {
        // The frame lists stay while their values become null. The field of view is left whole and
        // must still be read.
        var way = Read<CharaCameraAnimation>(
            Json(3, """, "length": 60, "frameRate": 30""", "")
                .Replace("[5, 0, 0, 0, 1, 0]", "null").Replace("[0, 0, 0, 0, 0, 6]", "null"))!;
        Assert.Equal((Vector3.Zero, Quaternion.Identity, 20), (way.GetPositionAtTime(1), way.GetRotationAtTime(1), way.GetFieldOfViewAtTime(1)));
    }

    [Fact]
    public void A_list_of_places_is_as_long_as_it_says()
    {
        var words = LegacyAnimationLoading.SplitWords("way 2 { 1 2 3  -.5 0 4 } lens");
        Assert.Equal([new(1, 2, 3), new(-.5f, 0, 4)], words.ReadVectorList("way"));
        // Reading takes the list out of the words, closing brace included, so the next reader
        // begins at what follows.
        Assert.Equal(["lens"], words);
        Assert.Throws<FormatException>(() => LegacyAnimationLoading.SplitWords("way 1 { 1 2 3  4 5 6 }").ReadVectorList("way"));
    }

    static T? Read<T>(string text) where T : AnimationBase, new() => new T() is var animation && animation.LoadFromTextAsset("tea", text) ? animation : null;
}
