/*
 * Sets one colour at four levels to show which of them wins. Build makes two rows of four balls;
 * each column adds a nearer value to those of the column before, and the lower row also turns on
 * the keyword for stripes. The labels are placed by asking the camera where the columns appear.
 */
namespace Gallery;

public sealed class MaterialValues : EngineExhibit
{
    public override string About => "The nearest value counts: one slot's, the renderer's, the material's, everybody's. A keyword adds the stripes.";

    public override Task Build()
    {
        var camera = AddCamera(new(0, 0, -8), 36);
        var ball = Solids.Ball(.62f);
        string[] names = ["everybody's", "material's", "renderer's", "slot's"];
        Shader.Globals.Set("_Color", Color.White);
        for (int i = 0; i < 8; i++)
        {
            var (column, isStriped) = (i % 4, i >= 4);
            // Each ball gets its own material below, so that a colour or keyword set on it doesn't
            // reach the others.
            var renderer = new SceneObject(names[column]).Add<MeshRenderer>();
            renderer.Transform.Position = new(column * 1.9f - 2.85f, isStriped ? -.75f : 1.1f, 0);
            (renderer.Mesh, renderer.Materials) = (ball, [new(Clay)]);
            // Each has all values that those to its left have, and a nearer one.
            if (column >= 1) renderer.Materials[0]!.Set("_Color", Blue);
            if (column >= 2) renderer.Values.Set("_Color", Mint);
            if (column >= 3) renderer.SlotValues(0).Set("_Color", Coral);
            if (isStriped) renderer.Materials[0]!.Keywords["STRIPES"] = true;
        }
        // The viewport runs from 0 to 1, so X - .5 times the canvas width is the distance from the
        // middle. Taking away 120, half the label's width, centres it: X = .5 gives M-120.
        string labels = string.Concat(names.Select((name, i) =>
            $"""<Text at="M{(camera.ToViewport(new(i * 1.9f - 2.85f, 0, 0)).X - .5f) * Canvas.Width - 120:0},590 240x50" text="{name}" fontSize="28" paint="white" align="0.5,0.5" />"""));
        new Template($"""<Box fill="0"> <InterfaceLayer /> {labels} </Box>""", "labels").Instantiate();
        return Task.CompletedTask;
    }
}
