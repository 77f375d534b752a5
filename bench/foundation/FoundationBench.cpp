/*
 * Measures the record format and the guard around a step. Three nested record types make up a
 * level, BigLevel fills them, and the decoding and encoding runs pass the result through
 * Deserialize and Serialize and report bytes per second. The other two runs time Guard around a
 * step that succeeds and around one that throws.
 */
#include <benchmark/benchmark.h>

#include "foundation/serialization/FixedRecordBase.h"

using namespace Engine;
using namespace Q7NModule::FixedRecords;

namespace
{

struct EntityRecord : FixedRecordBase<EntityRecord>
{
    int index = 0, displayType = 0;
    ByteArray extraParameter;
    DESCRIBE_RECORD(EntityRecord, index, displayType, extraParameter)
};

struct TileRecord : FixedRecordBase<TileRecord>
{
    bool visible = false, canPassThroughPiece = false;
    Array<int> dropDirections;
    std::vector<EntityRecord> entities;
    DESCRIBE_RECORD(TileRecord, visible, canPassThroughPiece, dropDirections, entities)
};

struct LevelRecord : FixedRecordBase<LevelRecord>
{
    int width = 0, height = 0;
    std::vector<TileRecord> tiles;
    DESCRIBE_RECORD(LevelRecord, width, height, tiles)
};

/// A level as they are: a panel and a piece on each tile, the piece with a colour as its parameter.
LevelRecord BigLevel()
{
    LevelRecord level;
    // 100 by 100 has to agree with the 10,000 tiles that are added below.
    level.width = level.height = 100;
    for (int i = 0; i < 10'000; ++i)
    {
        TileRecord& tile = level.tiles.emplace_back();
        tile.visible = true;
        tile.dropDirections = {0};
        tile.entities.resize(2);
        tile.entities[0].index = 40;
        tile.entities[1].index = 1;
        // The length is given because the text holds zero bytes: measured from the pointer alone,
        // it would end after its first byte.
        for (EntityRecord& entity : tile.entities) entity.extraParameter = Bytes(std::string_view("\x08\0\0\0\x03\0\0\0", 8));
    }
    return level;
}

void DecodeTiles(benchmark::State& state)
{
    // Encoded once before the loop, so that only decoding is timed.
    const Bytes bytes = Serialize(BigLevel());
    for (auto _ : state) benchmark::DoNotOptimize(Deserialize<LevelRecord>(bytes));
    state.SetBytesProcessed(int64_t(state.iterations()) * int64_t(bytes.size()));
}
BENCHMARK(DecodeTiles);

void EncodeTiles(benchmark::State& state)
{
    const LevelRecord level = BigLevel();
    size_t size = 0;
    for (auto _ : state) size = Serialize(level).size();
    state.SetBytesProcessed(int64_t(state.iterations()) * int64_t(size));
}
BENCHMARK(EncodeTiles);

void GuardedStep(benchmark::State& state)
{
    int count = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Guard([&] { return ++count; }));
}
BENCHMARK(GuardedStep);

void FailedStep(benchmark::State& state)
{
    // The report is taken out for the loop, where each pass fails on purpose, and put back for the
    // benchmarks that follow in this process.
    const auto report = std::exchange(Reports::Failed, nullptr);
    for (auto _ : state) Guard([] { throw std::runtime_error("no"); });
    Reports::Failed = report;
}
BENCHMARK(FailedStep);

}
