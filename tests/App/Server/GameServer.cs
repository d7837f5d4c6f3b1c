using System.Collections.Concurrent;
using MessagePack;
using Tests.Client;

namespace Tests.App.Server;

/// <summary>A game server: it knows who asks, and says what a test wants.</summary>
public sealed class GameServer : SecureServer
{
    int tokens;

    /// <summary>As the game compares it.</summary>
    public static string Key => Certificate.GetPublicKeyString();

    /// <summary>"GET /title Token abc", in the order in which they came.</summary>
    public ConcurrentQueue<string> Requests { get; } = [];

    /// <summary>What the last question was asked with.</summary>
    public string Query { get; private set; } = "";

    /// <summary>The next answers to whatever isn't about tokens: records, or bytes as they are. Without any, all is well.</summary>
    public ConcurrentQueue<object> Answers { get; } = [];

    /// <summary>How it answers who wants to sign in, instead of signing him in.</summary>
    public object? Refusal { get; set; }

    /// <summary>The only account that it knows, and gives to who has none.</summary>
    public string Account { get; set; } = "me";

    /// <summary>Says that an answer follows, and is gone.</summary>
    public bool IsCut { get; set; }

    /// <summary>Listens and says nothing.</summary>
    public bool IsSilent { get; set; }

    protected override async Task Answer(Stream stream, Question question)
    {
        string path = question.Path.Split('?')[0];
        Requests.Enqueue($"{question.Method} {path} {question.Authorization}".Trim());
        if (IsSilent) await Task.Delay(Timeout.Infinite, End);
        object answer = path switch
        {
            "/auth_token" => Refusal ?? Record(("auth_token", Record(("id", Account)))),
            "/access_token" when Refusal == null && question.Authorization != $"Token {Account}" => Record(("status", 1500)),
            "/access_token" => Refusal ?? Record(("access_token", $"pass{++tokens}")),
            _ => Next(question.Path),
        };
        byte[] body = answer as byte[] ?? MessagePackSerializer.Serialize((Dictionary<string, object>)answer);
        await Begin(stream, IsCut ? body.Length + 10 : body.Length);
        await stream.WriteAsync(body);
    }

    object Next(string path)
    {
        Query = path[(path.IndexOf('?') + 1)..];
        return Answers.TryDequeue(out object? answer) ? answer : Record(("status", 0));
    }

    public static Dictionary<string, object> Record(params (string Key, object Value)[] fields) =>
        fields.ToDictionary(field => field.Key, field => field.Value);
}
