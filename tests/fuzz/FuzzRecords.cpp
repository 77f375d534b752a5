// cmake --preset fuzz && cmake --build --preset fuzz && build/fuzz/fuzz_records -max_total_time=600 -malloc_limit_mb=64 tests/fuzz/records

#include "foundation/serialization/FixedRecordBase.h"

using namespace Q7NModule::FixedRecords;

namespace
{

/// A record with everything that records can hold, as deep as level files are.
struct Piece : FixedRecordBase<Piece>
{
    int index = 0;
    ByteArray parameter;
    DESCRIBE_RECORD(Piece, index, parameter)
};

struct Cell : FixedRecordBase<Cell>
{
    bool visible = false;
    Array<int> directions;
    std::vector<Piece> pieces;
    DESCRIBE_RECORD(Cell, visible, directions, pieces)
};

struct Level : FixedRecordBase<Level>
{
    int width = 0;
    std::vector<Cell> cells;
    NullableText author;
    Array<bool> colors;
    float chance = 0;
    Engine::OrderedMap<int, int> counts;
    std::vector<NullableText> items;
    Piece mission;
    DESCRIBE_RECORD(Level, width, cells, author, colors, chance, counts, items, mission)
};

}

/// What can be read can be written, and then reads the same.
extern "C" int FuzzRecords(const uint8_t* data, size_t size)
{
    try
    {
        const Bytes written = Serialize(Deserialize<Level>({reinterpret_cast<const char*>(data), size}));
        if (Serialize(Deserialize<Level>(written)) != written) __builtin_trap();
    }
    catch (const std::exception&)
    {}
    return 0;
}
