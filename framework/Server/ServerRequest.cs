namespace DaluFramework;

/// <summary>A question to the game server that is answered with a <typeparamref name="T"/>.</summary>
public abstract class ServerRequest<T> where T : ServerResponse
{
    public enum MethodType { Get = 0, Post = 1, Put = 2, Delete = 3 }

    public virtual MethodType Method => MethodType.Post;

    /// <summary>The path on the server, without protocol and host.</summary>
    public abstract string Url { get; }

    public virtual void SetRequestParams(IRequestParameter requestParams) { }
}

/// <summary>Where a request writes its parameters.</summary>
public interface IRequestParameter
{
    void Set(string key, string value);
    void Set(string key, int value);
    void Set(string key, long value);
    void Set(string key, bool value);
    void Set(string key, byte[] value);
    void SetPack<T>(string key, T value);
}
