#pragma once

#include "match3/formats/base/LevelRecords.h"
#include "match3/model/Declarations.h"

namespace Gildrake::BaseSerializer
{
struct Converter;
}

namespace Gildrake::PlayRecoverySerializer
{

/// Takes a snapshot of a level between two moves, and builds that board again in a fresh controller: its tiles and entities, its moves,
/// its goals and its settings. Score, used moves and chance begin anew.
struct PlayRecoverySerializationManager
{
    // Absent, with a warning, when it fails.
    static BaseSerializer::Payload SaveWithFixedRecords(IPlayGameController& controller);
    static std::optional<std::string> SaveWithJson(IPlayGameController& controller);

    // What is no snapshot gives false and a warning, and leaves an empty board that must not be started: it would count as cleared.
    static bool LoadWithFixedRecords(IPlayGameController& controller, std::string_view bytes);
    static bool LoadWithJson(IPlayGameController& controller, std::string_view jsonString);

    // For a caller that runs the controller's InitializeBeforeLoad before, and Recover after.
    static bool LoadWithFixedRecordsWithoutInitialize(IPlayGameController& controller, std::string_view bytes);
    static bool LoadWithJsonWithoutInitialize(IPlayGameController& controller, std::string_view jsonString);
    static void Recover(IPlayGameController& controller);

    // For a class of parameters that levels have no record for. It keeps its first converter.
    static void AddFixedRecordsSerializableTypes(const std::type_info& type, const BaseSerializer::Converter& converter);
    static void AddJsonSerializableTypes(const std::type_info& type, const BaseSerializer::Converter& converter);

    /// Throws unless the bytes hold a whole board with something to be done on it.
    static BaseSerializer::PlayRecoveryLevelData Read(std::string_view bytes);
};

}
