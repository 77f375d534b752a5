// cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_saves && build/fuzz/fuzz_saves -max_total_time=600 tests/fuzz/saves

#include "game/levels/GameSaveData.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/save/GameSaveManager.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "tests/match3/formats/AllKinds.h"

using namespace Engine;

using namespace Gildrake;

/// A save is refused, or it has a board with a mission, whose snapshot reads the same again.
extern "C" int FuzzSaves(const uint8_t* data, size_t size)
{
    using Snapshots = PlayRecoverySerializer::PlayRecoverySerializationManager;
    [[clang::no_destroy]] static const Ref<AllKinds> kinds = []
    {
        Log::Sink = [](LogLevel, std::string_view) {};
        return New<AllKinds>();
    }();
    GameSave::GameSaveData save;
    try
    {
        save = GameSave::GameSaveManager::Read({reinterpret_cast<const char*>(data), size});
    }
    catch (const std::exception&)
    {
        return 0;
    }
    const auto rewritten = [&](std::string_view snapshot) -> BaseSerializer::Payload
    {
        const auto level = New<Custom::CustomPlayGameController>(*kinds, nullptr, 1);
        level->InitializeBeforeLoad();
        if (!Snapshots::LoadWithFixedRecordsWithoutInitialize(*level, snapshot)) return {};
        if (level->Tiles().empty() || !level->Missions().at(0).Get()) __builtin_trap();
        return Snapshots::SaveWithFixedRecords(*level);
    };
    if (const auto written = rewritten(*save.playControllerData.playRecoveryData); written && rewritten(*written) != written)
        __builtin_trap();
    return 0;
}
