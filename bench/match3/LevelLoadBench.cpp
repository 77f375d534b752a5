/*
 * Measures loading the same level from its binary and its JSON form. FullLevel builds it in an
 * edit controller and saves it both ways; each benchmark then loads one form into a new controller
 * per iteration, so making the controller is part of the time. The saved size is reported beside
 * it.
 */
#include <benchmark/benchmark.h>

#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "tests/match3/formats/AllKinds.h"

using namespace Engine;

using namespace Gildrake;
using BinaryLevels = FixedRecordSerializer::FixedRecordsSerializationManager;
using JsonLevels = JsonSerializer::JsonSerializationManager;

namespace
{

/// A full board of eleven by eleven: a piece under a lock over a shade on each tile, a row of creators, four missions.
class FullLevel
{
public:
    Ref<AllKinds> game = New<AllKinds>();
    std::string bytes, text;

    FullLevel()
    {
        auto level = New<EditGameController>(*game, nullptr);
        level->InitializeBeforeLoad();
        level->SetWidth(11);
        level->SetHeight(11);
        for (int i = 0; i < 121; ++i)
        {
            // Row by row: i = 25 gives x = 3 and y = 2.
            const Ref<Tile> tile = level->CreateTile(i % 11, i / 11);
            level->GetBoard().Add(tile);
            // Tiles 110 to 120 are the row y = 10 and get a creator in place of the three
            // entities.
            if (i >= 110) tile->AddOrUpdateEntity(level->CreateEntity(EntityIndex::DEFAULT_CREATOR));
            else
                for (const Ref<Entity>& entity :
                     std::vector<Ref<Entity>>{New<NormalPiece>(ColorIndex(i % 5)), New<FixedMatchLock>(2), New<NormalShade>(1)})
                    tile->AddOrUpdateEntity(entity);
        }
        // The mission is made once, and the four entries are copies of that one reference.
        level->SetMissions(std::vector<Ref<Mission>>(4, New<DestroyEntityMission>(New<NormalPiece>(ColorIndex(1)))));
        bytes = BinaryLevels::Save(*level);
        text = JsonLevels::Save(*level);
    }
};

void LoadBinaryLevel(benchmark::State& state)
{
    const FullLevel level;
    for (auto _ : state)
    {
        auto controller = New<EditGameController>(*level.game, nullptr);
        BinaryLevels::Load(*controller, level.bytes);
        benchmark::DoNotOptimize(controller->Tiles().data());
    }
    state.counters["bytes"] = double(level.bytes.size());
}

void LoadJsonLevel(benchmark::State& state)
{
    const FullLevel level;
    for (auto _ : state)
    {
        auto controller = New<EditGameController>(*level.game, nullptr);
        JsonLevels::Load(*controller, level.text);
        benchmark::DoNotOptimize(controller->Tiles().data());
    }
    state.counters["bytes"] = double(level.text.size());
}

BENCHMARK(LoadBinaryLevel)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadJsonLevel)->Unit(benchmark::kMicrosecond);

}
