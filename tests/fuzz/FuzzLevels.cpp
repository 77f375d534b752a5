// cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_levels && build/fuzz/fuzz_levels -max_total_time=600 tests/fuzz/levels

#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "tests/match3/formats/AllKinds.h"

using namespace Engine;

using namespace Gildrake;
using BinaryLevels = FixedRecordSerializer::FixedRecordsSerializationManager;
using JsonLevels = JsonSerializer::JsonSerializationManager;

/// Whatever the two readers make a board of can be written, and then reads the same.
extern "C" int FuzzLevels(const uint8_t* data, size_t size)
{
    // Built on the first input and shared by all later ones, as building it each time would slow
    // the run. It is never destroyed, so no destructor runs at exit.
    [[clang::no_destroy]] static const Ref<AllKinds> game = []
    {
        Log::Sink = [](LogLevel, std::string_view) {};
        return New<AllKinds>();
    }();
    // Makes a new controller for each read, so the second board can't inherit anything from the
    // first. The readers used here don't initialise, so that has to happen before.
    const auto load = [&](auto read, std::string_view level)
    {
        auto controller = New<EditGameController>(*game, nullptr);
        controller->InitializeBeforeLoad();
        read(*controller, level, "");
        return controller;
    };
    const std::string_view level(reinterpret_cast<const char*>(data), size);
    // A board without tiles counts as refused input, and there is nothing to compare.
    if (const auto read = load(BinaryLevels::LoadWithoutInitialize, level); !read->Tiles().empty())
    {
        const std::string written = BinaryLevels::Save(*read);
        // Compares the two written forms, not the input, since different inputs may describe the
        // same board.
        if (BinaryLevels::Save(*load(BinaryLevels::LoadWithoutInitialize, written)) != written) __builtin_trap();
    }
    if (const auto read = load(JsonLevels::LoadWithoutInitialize, level); !read->Tiles().empty())
    {
        const std::string written = JsonLevels::Save(*read);
        if (JsonLevels::Save(*load(JsonLevels::LoadWithoutInitialize, written)) != written) __builtin_trap();
    }
    return 0;
}
