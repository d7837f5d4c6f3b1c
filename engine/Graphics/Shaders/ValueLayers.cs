namespace Engine;

/// <summary>Where one drawing takes its values from, the nearest first.</summary>
readonly ref struct ValueLayers(ShaderValues? slot, ShaderValues? renderer, Material material, Shader shader)
{
    public ShaderValue? Find(int id) =>
        slot?.FindOwn(id) ?? renderer?.FindOwn(id) ?? material.FindOwn(id) ?? Shader.Globals.FindOwn(id) ?? shader.Defaults.FindOwn(id);
}
