using DALU2;

namespace Tests.Stage;

public sealed class AuthoringTests : WorldTest
{
    [Fact]
    public void Any_object_can_be_found_and_asked_by_name()
    {
        SceneObject stage = new("Stage"), lamp = new("Lamp", stage.Transform);
        Assert.Equal(["/Stage", "/Stage/Lamp"], LiveObjectUtil.GetObjectPathMap().Values);
        Assert.Equal("Stage/Lamp", LiveSystemReflectionUtil.Invoke(lamp, "get_Path"));
        Assert.Null(LiveSystemReflectionUtil.Invoke(lamp, "Sing"));
        LiveObjectUtil.Destroy(lamp);
        Loop.Step();
        Assert.False(lamp.IsAlive);
        LiveObjectUtil.Destroy(lamp);
    }

    [Theory]
    [InlineData(null, null, "fittingroom_/Anim/Chara//FittingRoom__cam_shot001.anim")]
    [InlineData("nilo", "", "fittingroom_nilo/Anim/Chara/nilo/FittingRoom_nilo_cam_shot001.anim")]
    [InlineData("nilo", "02", "fittingroom_nilo_02/Anim/Chara/nilo_02/FittingRoom_nilo_02_cam_shot001.anim")]
    public void Motions_for_clothes_lie_in_a_folder_of_their_own(string? name, string? pattern, string path)
    {
        Assert.EndsWith(path, FittingRoomMotionAsset.GetClothMotionPath(name, pattern));
        Assert.EndsWith("fittingroom_nilo/Anim/Chara/Nilo/FittingRoom_nilo_cam_shot001.anim", FittingRoomMotionAsset.GetCharaMotionPath("nilo"));
    }
}
