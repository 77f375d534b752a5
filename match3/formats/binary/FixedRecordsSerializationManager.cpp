/*
 * Decodes the bytes of a level file into records and puts these on a controller's board, or takes
 * a board back to bytes. Decoding ends before the board is touched, so bytes that fail put nothing
 * on it.
 */
#include "foundation/logging/Debugger.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/model/IGameController.h"

using namespace Engine;
using namespace Gildrake::BaseSerializer;

namespace Gildrake::FixedRecordSerializer
{

namespace Records = Q7NModule::FixedRecords;

void FixedRecordsSerializationManager::Load(IGameController& controller, std::string_view bytes, const std::string& name)
{
    Guard([&] { controller.InitializeBeforeLoad(); });
    LoadWithoutInitialize(controller, bytes, name);
    // Also reached when the bytes were no level, as Read turns that failure into nullopt; an
    // exception out of Fill would skip it.
    controller.InitializeAfterLoad();
}

void FixedRecordsSerializationManager::LoadWithoutInitialize(IGameController& controller, std::string_view bytes, const std::string& name)
{
    if (const auto level = Read(bytes, name)) Fill(controller, *level, name);
}

std::optional<LevelData> FixedRecordsSerializationManager::Read(std::string_view bytes, const std::string& name)
{
    try
    {
        return Records::Deserialize<LevelData>(bytes);
    }
    catch (const std::exception& error)
    {
        Q7NPlatform::Diagnostics::Debugger::Warning(fmt::format("{} is no level: {}", name.empty() ? "This" : name, error.what()));
        return std::nullopt;
    }
}

void FixedRecordsSerializationManager::Fill(IGameController& controller, const LevelData& level, const std::string& name)
{
    // One for each level, since it keeps the place and nesting depth of its reading; it must
    // outlive the converter, which holds a reference to it.
    FixedRecordsSerializer serializer(controller.Initializer(), name);
    LevelConverter(serializer).LoadLevel(level, controller);
}

Bytes FixedRecordsSerializationManager::Save(const IGameController& controller)
{
    FixedRecordsSerializer serializer(controller.Initializer());
    // The moves written are those left now, so a level saved in play does not keep its initial
    // count.
    return Records::Serialize(LevelConverter(serializer).Save(controller));
}

}
