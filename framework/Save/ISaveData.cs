namespace DaluFramework;

/// <summary>A record that can write itself to the device.</summary>
public interface ISaveData
{
    void Save();
}
