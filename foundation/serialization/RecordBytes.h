#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Q7NModule::FixedRecords
{

/// Raw bytes, in contrast to text.
struct Bytes : std::string
{
    using std::string::string;
    Bytes() = default;
    explicit Bytes(std::string bytes) : std::string(std::move(bytes)) {}
    explicit Bytes(std::string_view bytes) : std::string(bytes) {}
};

// What may be absent in a record. Other lists, dictionaries and numbers are always there.
using NullableText = std::optional<std::string>;
using ByteArray = std::optional<Bytes>;
template <class T> using Array = std::optional<std::vector<T>>; // of int and bool
template <class T> using NullableList = std::optional<std::vector<T>>; // of records; an absent one is written as an empty one

/// Puts values behind each other, little-endian and without gaps.
class RecordWriter
{
public:
    void Write(int32_t value) { Append(&value, sizeof value); }
    void Write(float value) { Append(&value, sizeof value); }
    void Write(bool value) { bytes += char(value); }
    void Write(const NullableText& value);
    void Write(const ByteArray& value);
    void Write(const Array<int32_t>& value);
    void Write(const Array<bool>& value);
    void WriteCount(size_t count);

    /// A record is headed by its length, which is known when it is written.
    size_t Begin()
    {
        Write(int32_t(0));
        return bytes.size() - sizeof(int32_t);
    }
    void End(size_t start);

    Bytes TakeBytes() { return std::move(bytes); }

private:
    void Append(const void* data, size_t size) { bytes.append(static_cast<const char*>(data), size); }
    Bytes bytes;
};

/// Reads them back from bytes that may be damaged: never beyond the end, and no more than twice as many in all, since
/// a wrong length can lead back into what was read before.
class RecordReader
{
public:
    explicit RecordReader(std::string_view bytes) : bytes(bytes), left(2 * int64_t(bytes.size())) {}

    int64_t Position() const { return position; }
    void GoTo(int64_t value) { position = value; }

    void Read(int32_t& value) { std::memcpy(&value, Take(sizeof value), sizeof value); }
    void Read(float& value) { std::memcpy(&value, Take(sizeof value), sizeof value); }
    void Read(bool& value) { value = *Take(1) != 0; }
    void Read(NullableText& value);
    void Read(ByteArray& value);
    void Read(Array<int32_t>& value);
    void Read(Array<bool>& value);

private:
    const char* Take(int64_t count)
    {
        if (position < 0 || count > int64_t(bytes.size()) - position || count > left) [[unlikely]]
            FailAtEnd(count);
        const char* found = bytes.data() + position;
        position += count;
        left -= count;
        return found;
    }
    [[noreturn]] void FailAtEnd(int64_t count) const;
    int64_t ReadCount(); // -1 for what is absent
    std::optional<std::string_view> TakeArray(int64_t width);

    std::string_view bytes;
    int64_t position = 0, left;
};

}
