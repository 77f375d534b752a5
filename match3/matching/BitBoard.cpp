/*
 * Moves a cell's bits across the types of a board, and writes the board out as rows of 0 and 1.
 */
#include "match3/matching/BitBoard.h"

#include <fstream>

using namespace Engine;

namespace Gildrake
{

void BitBoard::Move(int fromIndex, int toIndex)
{
    // Each step lands on the first word of a type. A 9 by 9 board has 81 cells and 81 / 32 + 1 = 3
    // words a type, so the starts are 0, 3, 6.
    for (size_t start = 0; start < fields.size(); start += size_t(FieldLength()))
    {
        const int type = fields[start].Type;
        // Types that the first cell lacks are skipped, and what they hold at the target stays.
        if (!IsSet(type, fromIndex)) continue;
        UnsetBits(type, fromIndex);
        SetBits(type, toIndex);
    }
}

std::string BitBoard::ToString(const BitBoard& source, const std::string& saveFilePath)
{
    std::string text;
    for (size_t start = 0; start < source.fields.size(); start += size_t(source.FieldLength()))
    {
        const int lastCell = source.Length() - 1;
        const int type = lastCell < 0 ? -1 : source.fields[start + size_t(lastCell / CHUNK_SIZE)].Type;
        std::vector<std::string> rows;
        for (int row = source.Height - 1; row >= 0; --row)
        {
            std::string& line = rows.emplace_back();
            for (int column = 0; column < source.Width; ++column)
            {
                const int cell = source.ToIndex(column, row);
                // Cell 40 is bit 8 of the type's second word.
                line += source.fields[start + size_t(cell / CHUNK_SIZE)].IsSet(cell % CHUNK_SIZE) ? '1' : '0';
            }
        }
        text += fmt::format("type == {}\n{}\n\n", type, fmt::join(rows, "\n"));
    }
    if (!saveFilePath.empty()) SaveToFile(saveFilePath, text);
    return text;
}

void BitBoard::SaveToFile(const std::string& filePath, const std::string& content)
{
    std::string text, line;
    // The old text is read in full before the file is truncated below. A file that does not exist
    // yet counts as empty.
    for (std::ifstream file(filePath); std::getline(file, line);)
    {
        if (line.ends_with('\r')) line.pop_back();
        text += line + '\n';
    }
    std::ofstream file(filePath, std::ios::trunc);
    if (!(file << text << content << '\n')) throw std::runtime_error("cannot write " + filePath);
}

}
