using System.Text;

namespace Engine;

/// <summary>
/// Reads tables as people and their programs write them, row by row. Cells with separators, quotes or line breaks stand in quotes, and a
/// quote inside is doubled. It takes whatever comes; a strict caller asks it about the row.
/// </summary>
/// <param name="separators">Each of these characters ends a cell.</param>
public sealed class RowReader(TextReader text, string separators)
{
    /// <summary>Where the next row begins.</summary>
    public int Line { get; private set; } = 1;

    public bool IsAtEnd => text.Peek() < 0;

    /// <summary>The text ended inside a quote of the last row.</summary>
    public bool IsQuoteOpen { get; private set; }

    /// <returns>No cells for an empty line.</returns>
    public List<string> Read()
    {
        var cells = new List<string>();
        var cell = new StringBuilder();
        IsQuoteOpen = false;
        while (Next() is >= 0 and var next)
        {
            char c = (char)next;
            if (IsQuoteOpen)
            {
                if (c != '"') cell.Append(c);
                else if (text.Peek() == '"') cell.Append((char)Next());
                else IsQuoteOpen = false;
            }
            else if (c == '"') IsQuoteOpen = true;
            else if (c is '\r' or '\n')
            {
                if (c == '\r' && text.Peek() == '\n') Next();
                break;
            }
            else if (separators.Contains(c))
            {
                cells.Add(cell.ToString());
                cell.Clear();
            }
            else cell.Append(c);
        }
        if (cells.Count > 0 || cell.Length > 0) cells.Add(cell.ToString());
        return cells;
    }

    int Next()
    {
        int c = text.Read();
        if (c == '\n' || c == '\r' && text.Peek() != '\n') Line++;
        return c;
    }
}
