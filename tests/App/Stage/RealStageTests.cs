using DALU2.Live;
using Engine;
using Tests.Engine.Graphics;
using Vemlo;
using Xunit;

namespace Tests.App.Stage;

/// <summary>The stage as it ships, with everything that belongs to it.</summary>
public sealed class RealStageTests : GraphicsTest
{
    [Fact]
    public async Task It_stands_and_every_scene_has_its_light()
    {
        Content.ShipBuilt();
        var complaints = new List<string>();
        Log.Written += complaints.Add;
        try
        {
            var loading = LiveSceneView.LoadAsync();
            while (!loading.IsCompleted) Loop.Step();
            var stage = await loading;
            var picture = stage.RenderTexture!;
            var seen = new HashSet<Vector4>();
            foreach (var scene in Enum.GetValues<LiveSceneType>())
            {
                StageLooks.Instance.Show((int)scene, isEvening: false);
                stage.UpdateCameraState(stage.GetCameraState(scene));
                Loop.Step();
                // The arch beside him.
                seen.Add(picture.ReadPixel(picture.Width * 3 / 10, picture.Height * 6 / 10));
            }
            Assert.Empty(complaints);
            // Home, talk, show and choice at least.
            Assert.True(seen.Count >= 4, $"Only {seen.Count} scenes look different.");
        }
        finally
        {
            Log.Written -= complaints.Add;
        }
    }
}
