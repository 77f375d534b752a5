#pragma once

#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Q7NModule::Core
{

/// The cells of one record, and the line in which they stood.
struct CsvRow : std::vector<std::string>
{
    std::string LineText;
};

/// Reads records of one line each. Cells with commas or quotes are quoted; a line feed in a cell travels as "\n".
class CsvFileReader
{
public:
    explicit CsvFileReader(std::istream& stream) : stream(&stream) {}
    explicit CsvFileReader(const std::string& filename); // throws std::system_error when it cannot be opened

    /// Puts the next record into the row. False at the end, at an empty line, and, logged, when the stream fails.
    bool ReadRow(CsvRow& row);
    bool IsAtEnd(); // so that an empty line can be told from it

private:
    std::string ReadLine();
    const std::string& Text();

    std::unique_ptr<std::istream> file;
    std::istream* stream;
    std::optional<std::string> text; // all of it, from the first record on
    size_t place = 0;
};

class CsvFileWriter
{
public:
    explicit CsvFileWriter(std::ostream& stream) : stream(&stream) {}
    explicit CsvFileWriter(const std::string& filename); // replaces the file; throws std::system_error when it cannot be opened

    /// False, and logged, when the stream does not take it.
    bool WriteRow(CsvRow& row);

private:
    std::unique_ptr<std::ostream> file;
    std::ostream* stream;
};

}
