/*
 * Pins down the binary form of fixed records by comparing it with bytes written out in hex. A
 * record is a little-endian length of four bytes, which counts itself, followed by its fields in
 * the order they are described. That length is what lets older and newer versions read each other,
 * and many tests here bend it. The rest covers the mending of text, the order of hooks, access
 * through the base class, and how damaged bytes are refused.
 */
#include <gtest/gtest.h>

#include "engine/store/Folders.h"
#include "foundation/serialization/FixedRecordBase.h"

// The function that the fuzzer calls, so that the last test can run its saved inputs without the
// fuzzer.
extern "C" int FuzzRecords(const uint8_t* data, size_t size);

using namespace Q7NModule::FixedRecords;
using namespace std::string_view_literals;

namespace
{

/// Bytes as people write them: "08 00 00 00".
std::string Hex(std::string_view text)
{
    std::string bytes;
    // Each byte takes three characters, two digits and a blank, and the last blank may be missing.
    // Where a literal is split in two, the first part has to end in a blank.
    for (size_t i = 0; i + 1 < text.size(); i += 3) bytes += char(std::stoi(std::string(text.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::string ToHex(std::string_view bytes)
{
    std::string text;
    // Through unsigned char, so that a byte such as FF is not formatted as a negative number.
    for (const unsigned char byte : bytes) text += fmt::format("{}{:02X}", text.empty() ? "" : " ", byte);
    return text;
}

template <class... T> struct Fields;
template <class T> struct Fields<T> : FixedRecordBase<Fields<T>>
{
    T a{};
    DESCRIBE_RECORD(Fields, a)
};
template <class T, class U> struct Fields<T, U> : FixedRecordBase<Fields<T, U>>
{
    T a{};
    U b{};
    DESCRIBE_RECORD(Fields, a, b)
};

enum class Line { All = -2, Vertical = 1 };
using IntMap = Engine::OrderedMap<int, int>;
using IntRecord = Fields<int>;

/// Writes the value as the only field of a record, and reads it back.
template <class T> std::string Written(T value)
{
    Fields<T> record;
    record.a = std::move(value);
    const Bytes bytes = Serialize(record);
    // Compares bytes and not values, so T needs no equality of its own.
    EXPECT_EQ(ToHex(Serialize(Deserialize<Fields<T>>(bytes))), ToHex(bytes));
    // Cuts off the length of the surrounding record, which leaves the bytes of the field alone.
    return ToHex(bytes.substr(4));
}

template <class T> T Read(std::string_view hex)
{
    // The value stands by itself here, with no record and no length around it, so damaged fields
    // can be given directly.
    const std::string bytes = Hex(hex);
    RecordReader reader(bytes);
    T value{};
    DeserializePrimitive(reader, value);
    return value;
}

TEST(FixedRecords, EveryKindOfFieldHasItsBytes)
{
    EXPECT_EQ(Written(1), "01 00 00 00");
    EXPECT_EQ(Written(-1), "FF FF FF FF");
    EXPECT_EQ(Written(0x12345678), "78 56 34 12");
    EXPECT_EQ(Written(true), "01");
    EXPECT_EQ(Written(1.f), "00 00 80 3F");
    EXPECT_EQ(Written(-0.f), "00 00 00 80");
    EXPECT_EQ(Written(Line::All), "FE FF FF FF");
    // A length of -1 means no text at all and 0 means an empty one, and the two must stay apart.
    EXPECT_EQ(Written(NullableText()), "FF FF FF FF");
    EXPECT_EQ(Written(NullableText("")), "00 00 00 00");
    EXPECT_EQ(Written(NullableText("abc")), "03 00 00 00 61 62 63");
    EXPECT_EQ(Written(NullableText("é")), "02 00 00 00 C3 A9");
    EXPECT_EQ(Written(ByteArray()), "FF FF FF FF");
    EXPECT_EQ(Written(ByteArray(Bytes("\x01\xFF"sv))), "02 00 00 00 01 FF");
    EXPECT_EQ(Written(Array<int>({1, -1})), "02 00 00 00 01 00 00 00 FF FF FF FF");
    EXPECT_EQ(Written(Array<int>()), "FF FF FF FF");
    EXPECT_EQ(Written(Array<bool>({true, false, true})), "03 00 00 00 01 00 01");
    EXPECT_EQ(Written(std::vector<int>{1, 2}), "02 00 00 00 01 00 00 00 02 00 00 00");
    EXPECT_EQ(Written(std::vector<NullableText>{std::nullopt, "x"}), "02 00 00 00 FF FF FF FF 01 00 00 00 78");
    IntMap map;
    map[5] = 9;
    map[-1] = 0;
    // The entries keep the order in which they were added: 5 comes before -1.
    EXPECT_EQ(Written(map), "02 00 00 00 05 00 00 00 09 00 00 00 FF FF FF FF 00 00 00 00");
    // Records in a list each bring their own length: 8 is four bytes for the length and four for
    // the int.
    EXPECT_EQ(Written(std::vector<IntRecord>(2)), "02 00 00 00 08 00 00 00 00 00 00 00 08 00 00 00 00 00 00 00");

    IntRecord seven;
    seven.a = 7;
    EXPECT_EQ(ToHex(Serialize(seven)), "08 00 00 00 07 00 00 00");
    EXPECT_EQ(Written(seven), "08 00 00 00 07 00 00 00");

    // A byte of 02, like the 07 below, reads as true and is written as 01 from then on.
    EXPECT_TRUE(Read<bool>("02"));
    // A vector cannot be absent, so the -1 that stands for an absent array becomes an empty list.
    EXPECT_EQ(Read<std::vector<int>>("FF FF FF FF").size(), 0u);
    EXPECT_FALSE(Read<NullableText>("FF FF FF FF"));
    EXPECT_EQ(Read<Array<bool>>("02 00 00 00 07 00"), (std::vector{true, false}));
}

TEST(FixedRecords, TextThatIsNoUtf8IsMended)
{
    const auto mended = [](std::string_view text)
    {
        Fields<NullableText> record;
        record.a = text;
        return *Deserialize<Fields<NullableText>>(Serialize(record)).a;
    };
    EXPECT_EQ(mended("Grüße, 世界 🎉"), "Grüße, 世界 🎉");
    EXPECT_EQ(mended("a\xED\xA0\x80z"), "a\uFFFDz"); // half of a surrogate pair
    EXPECT_EQ(mended("\xC3"), "\uFFFD");
    // E4 B8 begins a character of three bytes that the bracket cuts short, and the two together
    // give one mark. FF can begin nothing and gets its own.
    EXPECT_EQ(mended("\xE4\xB8(\xFF"), "\uFFFD(\uFFFD");
    // C0 is never valid in UTF-8, and F4 90 would lie beyond U+10FFFF. None of the six bytes
    // begins a valid character, so each gets a mark.
    EXPECT_EQ(mended("\xC0\xAF\xF4\x90\x80\x80"), "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
    // These bytes never went through Serialize, so reading mends text too.
    EXPECT_EQ(*Read<NullableText>("03 00 00 00 61 E9 62"), "a\uFFFDb");
}

struct Grown : FixedRecordBase<Grown>
{
    // The defaults matter: they are what remains when older bytes end before a field.
    int a = 0, b = 5;
    std::optional<IntRecord> inner = IntRecord();
    DESCRIBE_RECORD(Grown, a, b, inner)
};

TEST(FixedRecords, OlderAndNewerVersionsReadEachOther)
{
    const auto older = Deserialize<Grown>(Hex("08 00 00 00 07 00 00 00"));
    // The length of 8 covers a alone, so b and inner keep their defaults.
    EXPECT_TRUE(older.a == 7 && older.b == 5 && older.inner);

    // two elements of a newer type, each 12 bytes long, and what follows them
    const std::string newer = Hex("24 00 00 00 02 00 00 00 0C 00 00 00 01 00 00 00 EE EE EE EE "
                                  "0C 00 00 00 02 00 00 00 EE EE EE EE 09 00 00 00");
    // 24 hex is 36 bytes: 4 for the length, 4 for the count, two elements of 12 and 4 for b. The
    // reader knows 8 bytes of an element and must skip the EE bytes by its length, or the second
    // element and b would be read from the wrong place.
    const auto list = Deserialize<Fields<std::vector<IntRecord>, int>>(newer);
    ASSERT_EQ(list.a.size(), 2u);
    EXPECT_TRUE(list.a[0].a == 1 && list.a[1].a == 2 && list.b == 9);

    // a field that begins within the length is read whole
    const auto cut = Deserialize<Grown>(Hex("06 00 00 00 01 02 03 04 09 00 00 00"));
    // The length of 6 ends inside a, which fills bytes 4 to 7 and is still read whole. Next comes
    // b at byte 8, past the length, so it keeps its 5 although a 9 lies there.
    EXPECT_TRUE(cut.a == 0x04030201 && cut.b == 5);
    EXPECT_EQ(Deserialize<Grown>(Hex("00 00 00 00")).b, 5);
}

struct Hooked : FixedRecordBase<Hooked>
{
    // Shared by all the records, so that the order of calls among outer and inner ones shows in
    // one text.
    static inline std::string calls;
    int name = 0;
    std::vector<Hooked> inner;
    DESCRIBE_RECORD(Hooked, name, inner)

protected:
    void OnPreSerialized() const override { calls += fmt::format("+{}", name); }
    void OnPostSerialized() const override { calls += fmt::format("-{}", name); }
    // Writes no name because the fields are not read yet at this point.
    void OnPreDeserialized() override { calls += '<'; }
    void OnPostDeserialized() override { calls += fmt::format("{}>", name); }
};

TEST(FixedRecords, TheirHooksEncloseThoseOfTheRecordsInThem)
{
    Hooked outer, inner;
    outer.name = 1;
    inner.name = 2;
    outer.inner = {inner, inner};
    const Bytes bytes = Serialize(outer);
    // The outer record's first hook comes before both inner records are written, and its last one
    // after them.
    EXPECT_EQ(std::exchange(Hooked::calls, {}), "+1+2-2+2-2-1");
    Deserialize<Hooked>(bytes);
    EXPECT_EQ(Hooked::calls, "<<2><2>1>");
}

TEST(FixedRecords, AreWrittenAndReadByWhoKnowsThemOnlyAtRunTime)
{
    Fields<NullableText, int> record;
    record.a = "x";
    const AbstractFixedRecordBase& unknown = record;
    const Bytes bytes = unknown.Formatter().Serialize(unknown);
    // 0D is 13: 4 for the length, 4 and 1 for the text, and 4 for the int.
    EXPECT_EQ(ToHex(bytes), "0D 00 00 00 01 00 00 00 78 00 00 00 00");
    // Bytes that follow the end of the record are left alone and are no error.
    const auto read = Fields<NullableText, int>::OwnFormatter().Deserialize(bytes + "more");
    EXPECT_EQ((dynamic_cast<const Fields<NullableText, int>&>(*read).a), "x");
    // A formatter checks the real type of what it is given and refuses a record of another kind.
    EXPECT_THROW(IntRecord::OwnFormatter().Serialize(unknown), std::bad_cast);
}

TEST(FixedRecords, DamagedBytesFailAndCostLittle)
{
    EXPECT_THROW(Deserialize<Grown>(""), std::out_of_range);
    EXPECT_THROW(Deserialize<Grown>(Hex("08 00 00 00 07 00 00")), std::out_of_range);
    EXPECT_THROW(Deserialize<Grown>(Hex("FF FF FF 7F 07 00 00 00")), std::out_of_range);
    // Of the negative lengths, -2 has no meaning, unlike -1. The other two promise more bytes than
    // follow.
    for (const char* text : {"FE FF FF FF", "05 00 00 00 61 62 63 64", "00 00 00 77 01 02"})
        EXPECT_THROW(Read<NullableText>(text), std::out_of_range);
    EXPECT_THROW(Read<Array<int>>("FE FF FF FF"), std::out_of_range);
    try
    {
        // The count is 0x01000001, or 16,777,217. At four bytes each that is 67,108,868, the
        // number in the message. One element less is within the limit, so the same call further
        // down fails for want of data instead.
        Read<Array<int>>("01 00 00 01");
        ADD_FAILURE();
    }
    catch (const std::length_error& failure)
    {
        EXPECT_STREQ(failure.what(), "Reached maximum length:67108868");
    }
    EXPECT_THROW(Read<Array<int>>("00 00 00 01"), std::out_of_range); // as many as are allowed, but they are not there
    // Both entries have the key 1. This is refused, and the second does not silently replace the
    // first.
    EXPECT_THROW(Read<IntMap>("02 00 00 00 01 00 00 00 01 00 00 00 01 00 00 00 02 00 00 00"), std::invalid_argument);

    // lengths that lead nowhere or back: two thousand million records in a few bytes
    for (const char* length : {"00 00 00 00", "FC FF FF FF", "00 00 00 80"})
        EXPECT_THROW(Read<std::vector<IntRecord>>(fmt::format("FF FF FF 7F {} 00 00 00 00", length)), std::out_of_range);

    // The optional can be empty in memory, but a record has no written form for that, so writing
    // fails.
    Grown absent;
    absent.inner.reset();
    EXPECT_THROW(Serialize(absent), Engine::NullReference);
}

TEST(FixedRecords, WhatTheFuzzerFoundIsReadOrRefused)
{
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(Engine::Folders::Assets().parent_path() / "tests/fuzz/records"))
    {
        const std::string bytes = Engine::ReadFile(entry.path());
        // The result is not looked at: an input passes if the call returns without a crash or an
        // escaping exception.
        FuzzRecords(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        ++count;
    }
    // Without this, a folder that has lost its inputs would let the test pass with nothing run.
    EXPECT_GT(count, 20);
}

}
