/*
 * Stores counts, texts and arrays as a four-byte length followed by the content, and reads them
 * back, with a length of -1 for what is absent. Writers append to one growing buffer and fill in a
 * length afterwards where it is not known beforehand. Readers check the length first, then fetch
 * the content through Take, which moves the position on. Texts are repaired to valid UTF-8 in both
 * directions.
 */
#include "foundation/serialization/RecordBytes.h"

#include <bit>

namespace Q7NModule::FixedRecords
{

static_assert(std::endian::native == std::endian::little, "values are copied as they lie in memory");

namespace
{

constexpr int32_t absent = -1;
constexpr int64_t largestArray = 64 << 20; // bytes
constexpr std::string_view replacement = "\xEF\xBF\xBD";

/// The length of the character at the start, or minus the number of bytes that form none.
int CharacterAt(std::string_view text)
{
    // Past the end this gives zero, which continues nothing, so a character cut short stops there:
    // E2 82 alone returns -2 and becomes one replacement.
    const auto at = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const auto continues = [&](size_t i) { return (at(i) & 0xC0) == 0x80; };
    const uint8_t first = at(0), second = at(1);
    if (first < 0x80) return 1;
    if (first == 0xED && second >= 0xA0 && continues(1)) return continues(2) ? -3 : -2; // half of a surrogate pair
    const int length = first >= 0xC2 && first < 0xE0 ? 2 : first >= 0xE0 && first < 0xF0 ? 3 : first >= 0xF0 && first < 0xF5 ? 4 : 0;
    const bool isTooLong = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
    const bool isTooLarge = first == 0xF4 && second >= 0x90;
    if (length == 0 || isTooLong || isTooLarge) return -1;
    for (int i = 1; i < length; ++i)
        if (!continues(size_t(i))) return -i;
    return length;
}

/// Appends a text with U+FFFD in place of what is no UTF-8.
void AppendText(std::string& to, std::string_view text)
{
    // Good characters wait from here on and are copied in one piece. For 61 FF 62, the bad byte at
    // 1 appends 61 and the replacement, this becomes 2, and the last append adds 62.
    size_t done = 0;
    for (size_t i = 0; i < text.size();)
    {
        const int length = CharacterAt(text.substr(i, 4));
        if (length < 0)
        {
            to.append(text, done, i - done).append(replacement);
            done = i + size_t(-length);
        }
        i += size_t(std::abs(length));
    }
    to.append(text, done);
}

}

void RecordWriter::WriteCount(size_t count)
{
    if (count > size_t(INT32_MAX)) throw std::length_error(fmt::format("{} are too many for a record", count));
    Write(int32_t(count));
}

// The length counts its own four bytes, as the reader adds it to the position where they begin: a
// record of one int has 8.
void RecordWriter::End(size_t start)
{
    const size_t length = bytes.size() - start;
    if (length > size_t(INT32_MAX)) throw std::length_error(fmt::format("a record of {} bytes is too long", length));
    const int32_t value = int32_t(length);
    std::memcpy(bytes.data() + start, &value, sizeof value);
}

void RecordWriter::Write(const NullableText& value)
{
    if (!value) return Write(absent);
    // The prefix is filled in last because repair can lengthen the text: a single FF is stored as
    // three bytes. Unlike a record's length, it leaves out its own four bytes.
    const size_t start = Begin();
    AppendText(bytes, *value);
    const size_t length = bytes.size() - start - sizeof(int32_t);
    if (length > size_t(INT32_MAX)) throw std::length_error(fmt::format("a text of {} bytes is too long", length));
    const int32_t prefix = int32_t(length);
    std::memcpy(bytes.data() + start, &prefix, sizeof prefix);
}

void RecordWriter::Write(const ByteArray& value)
{
    if (!value) return Write(absent);
    WriteCount(value->size());
    bytes += *value;
}

void RecordWriter::Write(const Array<int32_t>& value)
{
    if (!value) return Write(absent);
    WriteCount(value->size());
    Append(value->data(), value->size() * sizeof(int32_t));
}

void RecordWriter::Write(const Array<bool>& value)
{
    if (!value) return Write(absent);
    WriteCount(value->size());
    // A vector of bool has no plain block of memory to copy, so each element is appended as a byte
    // of 0 or 1.
    bytes.append(value->begin(), value->end());
}

void RecordReader::FailAtEnd(int64_t count) const
{
    throw std::out_of_range(fmt::format("{} bytes at {} are not there: the record has {}", count, position, bytes.size()));
}

int64_t RecordReader::ReadCount()
{
    int32_t count = 0;
    Read(count);
    if (count < absent) throw std::out_of_range(fmt::format("a length of {}", count));
    return count;
}

std::optional<std::string_view> RecordReader::TakeArray(int64_t width)
{
    const int64_t count = ReadCount();
    if (count == absent) return std::nullopt;
    // The largest count times four needs more than 32 bits. Checked before anything is taken or
    // allocated, the limit admits 16777216 ints.
    const int64_t size = count * width;
    if (size > largestArray) throw std::length_error(fmt::format("Reached maximum length:{}", size));
    return std::string_view(Take(size), size_t(size));
}

void RecordReader::Read(NullableText& value)
{
    value.reset();
    const int64_t size = ReadCount();
    if (size != absent) AppendText(value.emplace(), std::string_view(Take(size), size_t(size)));
}

void RecordReader::Read(ByteArray& value)
{
    value.reset();
    if (const auto found = TakeArray(1)) value.emplace(*found);
}

void RecordReader::Read(Array<int32_t>& value)
{
    value.reset();
    const auto found = TakeArray(sizeof(int32_t));
    if (!found) return;
    value.emplace(found->size() / sizeof(int32_t));
    if (!found->empty()) std::memcpy(value->data(), found->data(), found->size());
}

void RecordReader::Read(Array<bool>& value)
{
    value.reset();
    if (const auto found = TakeArray(1)) value.emplace(found->begin(), found->end());
}

}
