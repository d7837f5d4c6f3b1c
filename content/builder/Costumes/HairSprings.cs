using System.Xml.Linq;

namespace Content.Costumes;

/// <summary>How an instructor's hair swings, and what it must not pass through.</summary>
sealed class HairSprings
{
    public void AddColliders(Bones bones)
    {
        bones.Add("HairCol_Skull", "Head", new(0, 1.625f, -.012f), new XElement("SpringSphereCollider", new XAttribute("radius", ".085")));
    }

    public XElement[] Of(FigureText.ExtraBone bone)
    {
        if (bone.Name.EndsWith("_End")) return [];
        return [new XElement("SpringBone", new XAttribute("strength", "300"), new XAttribute("damping", ".35"), new XAttribute("gravity", "3"),
            new XAttribute("sphereColliders", "#HairCol_Skull"))];
    }
}
