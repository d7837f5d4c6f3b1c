/*
 * Checks how performers of different sizes are placed, and how their props, tears and soft shadows
 * go along with them. The three men that Begin sets up have the sizes 1.2, .9 and 1, so hips that
 * are .9 m high in the dance come to 1.08, .81 and .9 m. A test changes timeline clips, prop
 * settings or bones, then lets Performers.Place, UpdateProps or Loop.Step work the change in, and
 * reads the scene objects after that. Performers and Branch are reached statically and shared by
 * the local helpers, so a test first puts in its own cast with Begin or Performers.Initialize.
 */
using DALU2;
using DALU2.Live.Character;

namespace Tests.App.Stage;

public sealed class PerformerTests : ThreePerformers
{
    [Fact]
    public void Who_stands_twice_in_a_section_is_there_twice_and_who_cannot_be_made_leaves_his_place_free()
    {
        // He yields no view but still counts, which is why Man 2 stays at index 2 instead of
        // moving up.
        var broken = new LiveCharacterModel(1, 1, new() { CharacterName = "Nobody" });
        // The second list asks for performers by index. The first request for somebody takes the
        // one who is there already, and each repeated one adds a further performer behind the
        // three: [2, 0, 2, 2] becomes [2, 0, 3, 4], which makes 3 + 2 = 5 in all.
        Performers.Initialize([Make(0), broken, Make(2)], [2, 0, 2, 2], new(), forceActualScale: false);
        Assert.Equal([2, 0, 3, 4], Performers.LiveSppPositions);
        Assert.Equal((3, 5), (Performers.MvCharactersCount, Performers.AllCharactersCount));
        // Index 1 is the free place and index 5 lies past the end. Both must give null and not
        // throw.
        Assert.Equal(
            ["Man 0", null, "Man 2", "Man 2", "Man 2", null],
            Enumerable.Range(0, 6).Select(i => Performers.GetCharacterView(i)?.Costume.CharacterName));
        // Initialize replaces the cast and doesn't add to it, so empty lists leave nobody.
        Performers.Initialize([], [], new(), forceActualScale: false);
        Assert.Equal(0, Performers.AllCharactersCount);
    }

    [Fact]
    public void Performers_of_all_sizes_keep_the_places_that_the_dance_fastens()
    {
        // Entry n of these lists is for performer n. The third one gets no entry here, so he has
        // no pivot.
        places.CharacterPositionSettingLists.Add(new() { Settings = { Fastened(CharacterPositionSetting.PivotTypeEnum.WorldPosition, 1) } });
        places.CharacterPositionSettingLists.Add(new() { Settings = { Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1) } });
        // The two empty entries only fill the places of the first two, so that the offset lands on
        // the third.
        places.CharacterPositionOffsetLists.AddRange([new(), new(), new() { Offsets = { new() { PositionOffsetZ = Curve.Constant(0, 1, 3) } } }]);
        Begin();
        // A metre from his pivot is 1.2 m for the first one. The second one's pivot is the same, and it wasn't taken away.
        AssertNear(new(1 - 1.2f, 1.08f, 0), Get(0).CharacterPositionRoot.Position);
        // Standing right at his pivot he has no distance to scale, so his size shows only in the
        // height: .9 × .9 = .81.
        AssertNear(new(1, .81f, 0), Get(1).CharacterPositionRoot.Position);
        AssertNear(new(2, .9f, 3), Get(2).CharacterPositionRoot.Position);

        // While the normal scale is recorded, sizes don't count: the first one is back at x = 0
        // and .9 m, not at -.2 and 1.08.
        Performers.IsRecordingNormalScale = true;
        Performers.Place();
        AssertNear(new(0, .9f, 0), Get(0).CharacterPositionRoot.Position);

        // Following each other they would go round for ever.
        places.CharacterPositionSettingLists[0].Settings[0] = Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1, other: 1);
        places.CharacterPositionOffsetLists.Clear();
        Performers.Place();
        // The offsets are cleared by now, yet z is still 3: with a circle among the first two,
        // Place leaves even the third one at his last place.
        AssertNear(new(2, .9f, 3), Get(2).CharacterPositionRoot.Position);

        // Fastened to no other performer he stands where he is, and so do the others.
        foreach (int nobody in new[] { -1, 3 })
        {
            // Both numbers lie just outside the valid range of 0 to 2, one on either side.
            places.CharacterPositionSettingLists[0].Settings[0] = Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1, nobody);
            Performers.Place();
            AssertNear(new(0, .9f, 0), Get(0).CharacterPositionRoot.Position);
            // With the circle gone, the cleared offsets take effect and z falls from 3 to 0.
            AssertNear(new(2, .9f, 0), Get(2).CharacterPositionRoot.Position);
        }

        static CharacterPositionSetting Fastened(CharacterPositionSetting.PivotTypeEnum how, float x, int other = 0) =>
            new() { PivotType = how, OtherCharacterIndex = other, PivotPositionX = Curve.Constant(0, 1, x) };
    }

    [Fact]
    public void Performers_change_their_places_with_the_very_first_picture_of_a_clip()
    {
        // In floats, some frames lie a little before their own time.
        const int Cut = 123;
        var dance = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Camera")!.Asset!.OutputTracks.OfType<CharacterPositionTimelineTrack>().Single();
        double cut = LiveTimelineManager.ConvertFrameToTime(Cut);
        // The first clip ends exactly where the second begins, so frame 123 must belong to the
        // second alone.
        dance.Clips[0].Duration = cut;
        dance.AddClip(new CharacterPositionTimelineClip
        {
            CharacterPositionOffsetLists = { new() { Offsets = { new() { PositionOffsetZ = Curve.Constant(0, 1, 3) } } } },
        }, cut, 10 - cut);
        Begin();
        // Frame 122 is the last of the old clip and 123 the first of the new. A time rounded down
        // a little would still find the old clip and give 0 for both.
        foreach (var (frame, place) in new[] { (Cut - 1, 0), (Cut, 3) })
        {
            LiveTimelineManager.Instance.EvaluateTimelineManually(LiveTimelineManager.ConvertFrameToTime(frame));
            Assert.Equal(place, Get(0).CharacterOffset.LocalPosition.Z);
        }
    }

    [Fact]
    public void Props_keep_their_numbers_and_go_with_those_whose_weights_count()
    {
        var ball = new Template(
            "<Object name='Ball'><Animator /><Object name='GodNull'><Object name='Ball' LocalPosition='0,1,0' /></Object></Object>", "ball");
        // A prop's number is its index in this list, and gaps keep theirs: number 0 has no
        // template and number 1 is null. The first argument is the owner, with -1 for the stage.
        Begin(new LiveMotionPropModel(1, null, ""), null, new LiveMotionPropModel(1, ball, ""),
            new LiveMotionPropModel(-1, ball, ""), new LiveMotionPropModel(0, ball, "Rig:Head"));
        var props = Branch.PropManager;
        Assert.Equal((5, 2, 1), (props.AllPropsCount, props.GetPropsCount(1), props.GetPropsCount(-1)));
        // The second index counts within one owner, including the prop that couldn't be made. So
        // the ball of performer 1 is his second prop, though it is number 2 among all.
        Assert.Equal((null, props.GetPropViewFromAll(2)), (props.GetPropView(1, 0), props.GetPropView(1, 1)));
        Assert.Equal("Prop (MV 3: Stage, ball)", props.GetPropView(-1, 0)!.Object.Name);
        AssertNear(Get(0).CharacterHead.Position, props.GetPropView(0, 0)!.Animator.Transform.Position);

        // The ball hangs 1 m up and its owner's size is .9. In the second case the scale is (1.2 +
        // .9) / 2 = 1.05, while the height follows the first performer alone: 1.2. In the third,
        // half weights halve the distance from 1: .9 becomes .95 and 1.2 becomes 1.1. In the
        // fourth, the limit holds 1.2 down to 1 + .05, and the offset adds a whole metre unscaled:
        // 2.05. Without a pivot the height stays 1, while the scale is still the owner's.
        var his = props.GetPropView(1, 1)!;
        (PropSetting? Setting, float Scale, float Height)[] cases =
        [
            (null, .9f, .9f),
            (new() { ScaleCharacterWeights = [.5f, .5f], PositionCharacterWeights = [1] }, 1.05f, 1.2f),
            (new() { ScaleWeight = .5f, PositionCharacterWeights = [1], PositionVerticalWeight = .5f }, .95f, 1.1f),
            (new() { PositionCharacterWeights = [1], PositionLimitUpperDistance = .05f, PositionLimitWeight = 1, PositionOffset = new(0, 1, 0) }, .9f, 2.05f),
            (new() { PivotType = PropSetting.PivotTypeEnum.None }, .9f, 1),
            // A new clip names nobody: the prop still goes with its owner.
            (new() { PositionOffset = new(0, 1, 0) }, .9f, 1.9f),
        ];
        foreach (var (setting, scale, height) in cases)
        {
            his.Setting = setting;
            props.UpdateProps();
            var thing = his.Animator.Transform.Find("GodNull/Ball")!;
            // Compares with a tolerance, because the weighted sums are floats: both deviations
            // together must stay below 1e-4.
            Assert.Equal(
                (scale, height), (his.Animator.Transform.Parent!.LocalScale.X, thing.Position.Y),
                (a, b) => Math.Abs(a.Item1 - b.Item1) + Math.Abs(a.Item2 - b.Item2) < 1e-4f);
        }

        // What reaches for a thing that is carried comes to where it is seen, whatever its own setting says.
        var carried = props.GetPropView(0, 0)!;
        (carried.Setting, Get(0).Transform.Position) = (new() { ScaleCharacterWeights = [0, 1] }, new(1, 0, 0));
        props.UpdateProps();
        var seen = carried.GetPositionRoot().Position;
        // ToNormalPosition takes the seen point back to the normal size of performer 0, and
        // FollowProp has to undo exactly that, so the way ends where it began.
        AssertNear(seen, props.FollowProp(carried, new PropSetting(), Branch.CharacterPositionManager.ToNormalPosition(seen, 0)));

        // So does another prop, in the same frame; and it stays near when the carried one vanishes.
        (carried.Setting, his.Setting) = (new() { ScaleWeight = 0 }, new() { PivotType = PropSetting.PivotTypeEnum.Prop, PivotPropIndex = 4 });
        props.UpdateProps();
        Get(0).CharacterRoot.Position += Vector3.UnitZ;
        // The follower is number 2 and the one it follows is number 4. Moved merely in the order
        // of their numbers, the follower would use the place of the frame before, and the next
        // update would shift it by the metre that was just added.
        props.UpdateProps();
        var place = his.GetPositionRoot().Position;
        props.UpdateProps();
        AssertNear(place, his.GetPositionRoot().Position);
        // A hidden prop is sent far below the floor, so a follower that took over that place would
        // be lost from sight with it.
        carried.Setting.Hidden = true;
        props.UpdateProps();
        Assert.InRange(Vector3.Distance(place, his.GetPositionRoot().Position), 0, 1);
    }

    [Fact]
    public void A_headset_can_carry_a_prop()
    {
        var man = Make(0);
        // The headset has to be in the costume before Initialize, which makes the performer from
        // it.
        man.CostumeSet!.IntercomTemplate = new("<Object name='Headset'> <Object name='C_Intercom' /> </Object>", "headset");
        Performers.Initialize([man], [], new(), forceActualScale: true);
        var lamp = new LiveMotionPropModel(0, new("<Object name='Lamp' />", "lamp"), "C_Intercom");
        LiveTimelineManager.Instance.Initialize([lamp], null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Loop);
        // The parent's name shows that the bone was found inside the headset and not somewhere in
        // the body. If no bone is found, the result is null and the test fails.
        Assert.Equal("Headset", Branch.PropManager.GetPropViewFromAll(0)!.Bone?.Parent?.Name);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_prop_goes_with_its_owner_again_after_a_clip_and_when_its_timeline_stops(bool isMain)
    {
        Begin(new LiveMotionPropModel(1, new("<Object name='Ball' />", "ball"), ""));
        LiveApplication.Initialized = true;
        var director = new SceneObject("Props").Add<Director>();
        director.Asset = new();
        var track = director.Asset.Add<PropTimelineTrack>("");
        track.MainSettingTrack = isMain;
        // The clip lasts from 1 to 2, so of the times tried below only 1.5 lies within it.
        track.AddClip(new PropTimelineClip { Setting = { Enabled = true, Hidden = true } }, 1, 1);
        // The spread runs the queries here and in this order, before the director stops. Going
        // from 1.5 back to .5 shows that leaving the clip backwards frees the prop, too.
        bool[] hidden = [.. new[] { 0, 1.5, .5, 1.5 }.Select(IsHiddenAt)];
        Assert.Equal([false, true, false, true], hidden);
        director.Stop();
        Assert.False(IsHidden());
        Assert.False(IsHiddenAt(0));

        bool IsHiddenAt(double time)
        {
            director.Time = time;
            director.Evaluate();
            return IsHidden();
        }

        static bool IsHidden()
        {
            Performers.Place();
            // Hiding moves the prop far down, so its height tells whether it is hidden. Nothing
            // here calls UpdateProps: Place alone has to bring the prop up to date.
            return Branch.PropManager.GetPropViewFromAll(0)!.Animator.Transform.Position.Y < -100;
        }
    }

    [Theory]
    [InlineData("", true, true)]
    [InlineData("_isSPP='true'", false, false)]
    [InlineData("_propIndex='1'", false, false)]
    [InlineData("_filterTargetMaterials='true'", false, true)]
    public void A_prop_takes_values_for_all_its_materials_or_some(string settings, bool first, bool second)
    {
        // Performer 1 has a single prop, number 0, so a group with _propIndex 1 reaches nothing.
        Begin(new LiveMotionPropModel(1, new("<Object name='Ball'> <MeshRenderer /> </Object>", "ball"), ""));
        var ball = Branch.PropManager.GetPropView(1, 0)!.Renderers[0];
        var shader = new Shader("Ball", "#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }");
        // Two slots are needed to tell the filter's work: it names only index 1 of this renderer,
        // and its entry for \"Bat\" fits none here.
        ball.Materials = [new(shader), new(shader)];
        var group = new Template($"""
            <Object> <PropRendererGroup _characterIndex="1" {settings}> <_targetMaterialFilters>
              <TargetMaterialFilter RendererName="Ball" MaterialIndex="1" /> <TargetMaterialFilter RendererName="Bat" />
            </_targetMaterialFilters> </PropRendererGroup> </Object>
            """, "group").Instantiate().Get<PropRendererGroup>()!;
        group.SetFloat("_Glow", 3);
        LiveApplication.Initialized = true;
        // The value set on the group gets to the slots during a frame, and only once the
        // application counts as initialized.
        Loop.Step();
        Assert.Equal((first, second), (ball.SlotValues(0).Has("_Glow"), ball.SlotValues(1).Has("_Glow")));
    }

    [Fact]
    public void Tears_come_with_a_performer_and_again_with_the_next()
    {
        var view = new SceneObject("Tears").Add<NamidaView>();
        Loop.Step();
        for (int i = 0; i < 2; i++)
        {
            // The second round brings in new performers while the view stays the same, so the view
            // must notice them and give them tears as well.
            Begin();
            // The one before goes at the end of the frame.
            Loop.Step();
            Get(0).CharacterRoot.Object.Add<NamidaMaterialHolder>().namidaMaterial = new(
                new Shader("Tears", "#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }"));
            Loop.Step();
            var tears = Get(0).CharacterRoot.Object.Get<NamidaController>()!;
            Assert.True(tears.areNamidaRenderersActive);
            // Switching the view off works at once, with no frame in between. It is switched on
            // again below for the next round.
            view.Enabled = false;
            Assert.False(tears.areNamidaRenderersActive);
            view.Enabled = true;
        }
    }

    [Fact]
    public void He_cries_as_far_as_his_motion_says()
    {
        Begin();
        new Template("<Object id='tears'> <NamidaView enabled='false' /> <TearSwitch _tears='#tears' /> </Object>", "tears").Instantiate();
        const string Text = "#property float _Drop_Opacity 1\n#property float _Puddle_Opacity 1\n#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }";
        Get(0).CharacterRoot.Object.Add<NamidaMaterialHolder>().namidaMaterial = new(new Shader("Tears", Text));
        Loop.Step();
        // As long as the bone is at rest and the view is off, no controller is made.
        Assert.Null(Get(0).CharacterRoot.Object.Get<NamidaController>());
        // Water comes first and drops after it: water is twice the amount, up to 1, and drops are
        // what exceeds 1. An amount of .75 gives 1.5, hence water 1 and drops .5.
        foreach (var (amount, water, drops) in new[] { (.25f, .5f, 0f), (.75f, 1, .5f), (1, 1, 1) })
        {
            // A centimetre along x is the full amount.
            Get(0).GetBodyTransform("C_3_C_TearSwitch")!.LocalPosition = new(amount * .01f, 0, 0);
            for (int i = 0; i < 2; i++) Loop.Step();
            var tears = Get(0).CharacterRoot.Object.Get<NamidaController>()!;
            Assert.Equal((true, water, drops), (tears.areNamidaRenderersActive, tears._Puddle_Opacity, tears._Drop_Opacity));
            Assert.Equal(drops > 0, tears._Drop_Slide > 0);
        }
        Get(0).GetBodyTransform("C_3_C_TearSwitch")!.LocalPosition = default;
        Loop.Step();
        // The controller stays once it has been made; only its renderers go off.
        Assert.False(Get(0).CharacterRoot.Object.Get<NamidaController>()!.areNamidaRenderersActive);
    }

    [Fact]
    public void Soft_shadows_are_dark_before_a_show_and_after_one_that_gave_them_a_colour()
    {
        var color = new Template("""
            <Object id="shadows"> <LiveColorView Brightness="0.5" /> <CharacterShadowMeshView _shadowColor="#shadows" /> </Object>
            """, "shadows").Instantiate().Get<LiveColorView>()!;
        Assert.Equal(Color.Black, color.Color);
        (color.Color, color.Brightness) = (new(1, 0, 0), 1);
        // Rest goes back to the brightness of .5 that the template gave and to black, whatever a
        // show set in between.
        color.Rest();
        Assert.Equal((Color.Black, .5f), (color.Color, color.Brightness));
    }

    [Fact]
    public void Soft_shadows_fade_as_somebody_leaves_the_floor()
    {
        Begin();
        var shadows = new SceneObject("Shadows").Add<CharacterShadowMeshView>();
        LiveApplication.Initialized = true;
        var man = Get(2);
        // The others are in the air.
        foreach (int i in (int[])[0, 1]) PlaceLegs(Get(i), 1, 1);
        (float Hips, float Ankle, float Knee, int Quads)[] cases =
        [
            (.9f, .08f, .45f, 10), (.9f, .2242f, .6f, 8), (.9f, .38f, .8f, 0), (.6f, .08f, .45f, 11), (-1, .08f, .45f, 0),
        ];
        foreach (var (hips, ankle, knee, quads) in cases)
        {
            // The root has to move before the legs, since PlaceLegs takes its x from the root and
            // then sets positions in the world.
            man.CharacterPositionRoot.LocalPosition = new(2, hips, 0);
            PlaceLegs(man, ankle, knee);
            Loop.Step();
            var corners = shadows.Object.Get<MeshRenderer>()!.Mesh!.Positions;
            // The mesh can hold quads that aren't in use. Their corners coincide, so only those
            // with different first and fourth corners are counted. Lifted ankles take quads away,
            // low hips add one, and hips below the floor leave none.
            Assert.Equal(quads, corners.Chunk(4).Count(quad => quad[0] != quad[3]));
            // The first quad reaches half a metre from the man at x = 2 and lies a tenth of a
            // millimetre above the floor.
            if (quads > 0 && ankle < .2f) AssertNear(new(2.5f, .0001f, .5f), corners[0]);
        }

        // Toes that point to +x.
        static void PlaceLegs(CharacterView view, float ankle, float knee)
        {
            foreach (string side in (string[])["Left", "Right"])
            {
                float x = view.CharacterPositionRoot.Position.X;
                view.GetBodyTransform(side + "Leg")!.Position = new(x, knee, 0);
                view.GetBodyTransform(side + "Foot")!.Position = new(x - .05f, ankle, 0);
                view.GetBodyTransform(side + "ToeBase")!.Position = new(x + .05f, ankle, 0);
            }
        }
    }
}
