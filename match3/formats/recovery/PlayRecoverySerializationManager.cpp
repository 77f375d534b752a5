/*
 * Turns a level in play into bytes or JSON and rebuilds a board from either. Both formats take the
 * same path and differ in the serializer and its table of added converters: saving goes through
 * Capture, loading through Fill, which reads, checks and loads a snapshot. A full load runs
 * InitializeBeforeLoad, then the load, then Recover; the WithoutInitialize variants leave the
 * first and last to their caller. The two converter tables are shared by all calls, so a converter
 * has to be added before the first snapshot that needs it.
 */
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"

#include "foundation/logging/Debugger.h"
#include "match3/formats/base/ParameterTable.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/Mission.h"

using namespace Engine;
using namespace Gildrake::BaseSerializer;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake::PlayRecoverySerializer
{

using FixedRecordSerializer::FixedRecordsSerializer;

static ParameterTable& AddedToBytes()
{
    // Built at the first call, so a converter added while other static objects are still being set
    // up finds a finished table.
    static ParameterTable table;
    return table;
}

static ParameterTable& AddedToJson()
{
    static ParameterTable table;
    return table;
}

void PlayRecoverySerializationManager::AddFixedRecordsSerializableTypes(const std::type_info& type, const Converter& converter)
{
    AddedToBytes().Add(type, converter);
}

void PlayRecoverySerializationManager::AddJsonSerializableTypes(const std::type_info& type, const Converter& converter)
{
    AddedToJson().Add(type, converter);
}

static PlayRecoveryLevelData Capture(IPlayGameController& controller, ISerializer& serializer)
{
    // SavePlay has to come before the conversion: a climbing treasure, for one, copies LastY into
    // its recovery parameter in OnSavePlay, and a snapshot taken earlier would carry the old
    // value.
    controller.SavePlay();
    return LevelConverter(serializer).SaveSnapshot(controller);
}

Payload PlayRecoverySerializationManager::SaveWithFixedRecords(IPlayGameController& controller)
{
    FixedRecordsSerializer serializer(controller.Initializer(), {}, &AddedToBytes());
    // Capture runs inside the lambda, so a failure in SavePlay or in the conversion is guarded
    // just as one in writing the bytes.
    return Guard([&] { return Payload(Q7NModule::FixedRecords::Serialize(Capture(controller, serializer))); });
}

std::optional<std::string> PlayRecoverySerializationManager::SaveWithJson(IPlayGameController& controller)
{
    JsonSerializer::JsonSerializer serializer(controller.Initializer(), {}, &AddedToJson());
    return Guard([&] { return std::optional(serializer.WriteSnapshot(Capture(controller, serializer))); });
}

// ---- restoring

/// If its size were damaged, its tiles would lie elsewhere: their number tells.
static PlayRecoveryLevelData Checked(PlayRecoveryLevelData snapshot)
{
    const int64_t tiles = snapshot.tiles ? std::ssize(*snapshot.tiles) : 0;
    // The sides are tested by themselves because -9 x -9 would also give 81. The product is taken
    // in 64 bits: in 32 bits, 65536 x 65536 would wrap to 0 and agree with an absent tile list. A
    // 9 x 8 board with 81 tiles is refused.
    if (snapshot.width < 1 || snapshot.height < 1 || int64_t(snapshot.width) * snapshot.height != tiles)
        throw std::invalid_argument(fmt::format("{} has {} tiles", snapshot.ToString(), tiles));
    if (!snapshot.missions || snapshot.missions->empty())
        throw std::invalid_argument(fmt::format("{} has no mission", snapshot.ToString()));
    return snapshot;
}

// Needs no controller. Errors from decoding or from Checked reach the caller here, whereas the
// load methods call it within Fill, which turns them into false.
PlayRecoveryLevelData PlayRecoverySerializationManager::Read(std::string_view bytes)
{
    return Checked(Q7NModule::FixedRecords::Deserialize<PlayRecoveryLevelData>(bytes));
}

/// A board without its missions would count as cleared.
static bool Fill(IPlayGameController& controller, ISerializer& serializer, const std::function<PlayRecoveryLevelData()>& read)
{
    try
    {
        // The snapshot is read in here, not by the caller, so that damaged input ends in the same
        // catch as a failed load.
        const PlayRecoveryLevelData snapshot = read();
        LevelConverter(serializer).LoadLevel(snapshot, controller);
        const auto& missions = controller.Missions();
        // Counts the missions that are not null. With three in the snapshot and three in the
        // controller, one of them null, 2 < 3 throws. With four slots for three recorded missions,
        // three are enough. Checked has already made sure that snapshot.missions is present.
        if (std::ranges::count_if(missions, &Ref<Mission>::Get) < std::min(std::ssize(missions), std::ssize(*snapshot.missions)))
            throw std::invalid_argument("a mission of it is unknown");
        return true;
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("This is no snapshot: {}", error.what()));
        // LoadLevel may have filled part of the board before it threw, so the controller is
        // prepared anew and no half of a level stays behind.
        controller.InitializeBeforeLoad();
        return false;
    }
}

bool PlayRecoverySerializationManager::LoadWithFixedRecordsWithoutInitialize(IPlayGameController& controller, std::string_view bytes)
{
    FixedRecordsSerializer serializer(controller.Initializer(), {}, &AddedToBytes());
    return Fill(controller, serializer, [&] { return Read(bytes); });
}

bool PlayRecoverySerializationManager::LoadWithJsonWithoutInitialize(IPlayGameController& controller, std::string_view jsonString)
{
    JsonSerializer::JsonSerializer serializer(controller.Initializer(), {}, &AddedToJson());
    // JSON is read by the same serializer that Fill then loads with, while the bytes above are
    // decoded without one.
    return Fill(controller, serializer, [&] { return Checked(serializer.ReadSnapshot(jsonString)); });
}

bool PlayRecoverySerializationManager::LoadWithFixedRecords(IPlayGameController& controller, std::string_view bytes)
{
    controller.InitializeBeforeLoad();
    const bool isSnapshot = LoadWithFixedRecordsWithoutInitialize(controller, bytes);
    // Runs after a failed load too, so the controller goes through the same steps in both cases;
    // the result alone tells them apart.
    Recover(controller);
    return isSnapshot;
}

bool PlayRecoverySerializationManager::LoadWithJson(IPlayGameController& controller, std::string_view jsonString)
{
    controller.InitializeBeforeLoad();
    const bool isSnapshot = LoadWithJsonWithoutInitialize(controller, jsonString);
    Recover(controller);
    return isSnapshot;
}

void PlayRecoverySerializationManager::Recover(IPlayGameController& controller)
{
    // RecoverPlay is called on both sides of InitializeAfterLoad, so what it does must bear
    // repeating. A climbing treasure copies a stored row in OnRecoverPlay, which gives the same
    // LastY both times.
    Guard([&] { controller.RecoverPlay(); });
    controller.InitializeAfterLoad();
    Guard([&] { controller.RecoverPlay(); }); // spreaders and climbers have just taken the counts that a level begins with
    const Ptr<IPlayGameView> view = controller.View();
    if (!view) return Debugger::Warning("The restored level has no view");
    // The view comes last, when the controller already holds the recovered state. A view that does
    // not implement IRecover is passed over.
    if (auto* recovering = dynamic_cast<IRecover*>(view.Get())) Guard([&] { recovering->OnRecoverPlay(controller); });
}

}
