using Content.Cast;
using Tavit;
using Tavit.CharaErrorCheck;
using Tavit.ConstraintControllerExtensions;
using Tavit.DrivenKeyControllerExtensions;
using Tavit.RendererExtensions;
using Tavit.SceneObjectExtensions;

namespace Content.Costumes;

/// <summary>Finds what is missing on an instructor before anybody sees him move.</summary>
static class CostumeCheck
{
    /// <summary>"check costumes" looks at all instructors, "check costumes nilo k*" at some.</summary>
    public static void Check(string[] names)
    {
        Shader.SourceFolder = Repository.PathOf("content/shaders");
        Loop.Begin();
        var whole = new CheckReport();
        string[] men = [.. Directory.EnumerateFiles(Repository.PathOf("content/cast"), "*.txt").Order(StringComparer.Ordinal)
            .Where(file => names.Length == 0 || names.Any(name => StringUtil.GlobMatch(Path.GetFileNameWithoutExtension(file), name)))];
        foreach (string man in men) whole.AppendReport(Path.GetFileNameWithoutExtension(man), Check(Wardrobe.Dress(InstructorText.Read(man).Id)));
        if (whole.HasErrors) Console.WriteLine($"Errors\n{whole.BuildErrorString()}");
        if (whole.HasWarnings) Console.WriteLine($"Warnings\n{whole.BuildWarningString()}");
        Console.WriteLine($"{men.Length} instructors checked.");
        Environment.ExitCode = whole.HasErrors || men.Length == 0 ? 1 : 0;
    }

    public static CheckReport Check(SceneObject man)
    {
        var report = new CheckReport();
        foreach (var bone in Enum.GetValues<HumanBone>())
            if (SkeletonDefinition.Usual.GetBoneName(bone) is { Length: > 0 } name && SkeletonDefinition.Usual.GetBone(man, bone) == null)
                report.AddError(new($"There is no bone \"{name}\"."));
        foreach (var renderer in man.FindAll<Renderer>(inactive: true))
        {
            if (renderer.Mesh == null) report.AddError(new($"{renderer.Object.Name} has no mesh.", renderer.Object));
            else if (renderer.Materials.Length < renderer.GetSubMeshCount() || renderer.Materials.Contains(null))
                report.AddError(new($"{renderer.Object.Name} lacks a material.", renderer.Object));
        }
        foreach (var bone in man.FindAll<SpringBone>(inactive: true))
        {
            if (bone.BoneLength < 1e-3f) report.AddError(new($"{bone.Object.Name} is too short to swing.", bone.Object));
            if (bone.strength <= 0) report.AddWarning(new($"Nothing pulls {bone.Object.Name} back.", bone.Object));
            if (bone is { yAngleLimits.active: false, zAngleLimits.active: false } && bone.sphereColliders.Length + bone.capsuleColliders.Length == 0)
                report.AddWarning(new($"{bone.Object.Name} may go through his head.", bone.Object));
        }
        foreach (var half in Skeleton.Halves)
            if (man.FindChildByName(Skeleton.Bones[half.Helper].Name) is { } helper && man.Get<ConstraintController>()?.IsObjectConstrained(helper) != true)
                report.AddError(new($"{helper.Name} doesn't follow its joint.", helper.Object));
        report.AddErrors("Constraints that lack a bone",
            [.. man.Get<ConstraintController>().GetAllConstraints()
                .Where(constraint => !constraint.IsValid).Select(constraint => new ReportItem($"{constraint}"))]);
        report.AddErrors("Driven keys that lack a bone",
            [.. (man.Get<DrivenKeyController>()?.drivenKeys ?? []).Where(key => !DrivenKeyUtilities.IsValid(key)).Select(key => new ReportItem($"{key}"))]);
        return report;
    }
}
