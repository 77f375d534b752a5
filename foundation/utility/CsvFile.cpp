/*
 * Reads and writes rows of comma-separated cells. The reader takes its whole stream into memory as
 * UTF-8 at the first use and then cuts lines and cells out of it by position. In both directions a
 * line feed within a cell stands in the text as a backslash and an n, so that a row stays on one
 * line.
 */
#include "foundation/utility/CsvFile.h"

#include "engine/core/Encoding.h"

#include <boost/algorithm/string.hpp>

#include <fstream>

namespace Q7NModule::Core
{

template <class File> static std::unique_ptr<File> Open(const std::string& filename)
{
    auto file = std::make_unique<File>(filename, std::ios::binary);
    if (!*file) throw std::system_error(errno, std::generic_category(), filename);
    return file;
}

// The file must be initialised before stream, which takes its pointer from it.
CsvFileReader::CsvFileReader(const std::string& filename) : file(Open<std::ifstream>(filename)), stream(file.get()) {}
CsvFileWriter::CsvFileWriter(const std::string& filename) : file(Open<std::ofstream>(filename)), stream(file.get()) {}

const std::string& CsvFileReader::Text()
{
    if (!text) text = Engine::Utf8Of(std::string(std::istreambuf_iterator<char>(*stream), {}));
    return *text;
}

/// Up to a line feed, a carriage return or both.
std::string CsvFileReader::ReadLine()
{
    const std::string& all = Text();
    const size_t end = std::min(all.find_first_of("\r\n", place), all.size());
    const std::string line = all.substr(place, end - place);
    // Steps over one line end: in "a,b\r\nc" end is 3 and place becomes 5. The min stops a last
    // line without a break from moving place past the text, where substr would throw.
    place = std::min(end + (all.compare(end, 2, "\r\n") == 0 ? 2 : 1), all.size());
    return line;
}

bool CsvFileReader::IsAtEnd() { return place >= Text().size(); }

/// The cell that begins here, up to the next comma. What stands between a closing quote and that comma is dropped.
static std::string ReadCell(std::string_view line, size_t& at)
{
    const size_t begin = at;
    std::string quoted;
    if (line[at] == '"')
        for (++at; at < line.size(); ++at)
        {
            // A doubled quote stands for one: "a""b" gives a"b. The ++at steps onto the second
            // quote, which is then added; after a closing quote it leaves at just behind it.
            if (line[at] == '"' && (++at == line.size() || line[at] != '"')) break;
            quoted += line[at];
        }
    at = std::min(line.find(',', at), line.size());
    return line[begin] == '"' ? quoted : std::string(line.substr(begin, at - begin));
}

bool CsvFileReader::ReadRow(CsvRow& row)
{
    return Engine::Guard([&]
    {
        row.LineText = ReadLine();
        // An empty line answers false just as the end of the text does; IsAtEnd is still false
        // when more text follows.
        if (row.LineText.empty()) return false;
        boost::replace_all(row.LineText, "\\n", "\n");

        size_t count = 0;
        for (size_t at = 0; at < row.LineText.size(); ++at)
        {
            if (count == row.size()) row.emplace_back();
            row[count++] = ReadCell(row.LineText, at);
        }
        // The cells of the row passed in are reused, so those left over from a longer one must go.
        row.resize(count);
        return count > 0;
    });
}

bool CsvFileWriter::WriteRow(CsvRow& row)
{
    return Engine::Guard([&]
    {
        std::string line;
        for (size_t i = 0; i < row.size(); ++i)
        {
            if (i > 0) line += ',';
            // The counterpart of ReadCell: a cell with a comma or a quote is wrapped in quotes and
            // its own are doubled, so a"b becomes "a""b".
            if (row[i].find_first_of("\",") == std::string::npos) line += row[i];
            else line += '"' + boost::replace_all_copy(row[i], "\"", "\"\"") + '"';
        }
        boost::replace_all(line, "\n", "\\n");
        row.LineText = line;
        *stream << line << '\n';
        if (!*stream) throw std::ios_base::failure("the text cannot be written");
        return true;
    });
}

}
