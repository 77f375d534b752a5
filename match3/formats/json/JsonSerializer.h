#pragma once

#include "match3/formats/base/LevelConverter.h"

namespace Gildrake::JsonSerializer
{

using BaseSerializer::ISerializer;
using BaseSerializer::Payload;

/// The form that people edit: each parameter is a JSON document of its own, held in a text. Which keys it has, JsonRecords.cpp says.
class JsonSerializer final : public ISerializer
{
public:
    using ISerializer::ISerializer;
    Payload Serialize(const Parameter* value) override;
    std::unique_ptr<Parameter> Deserialize(const Payload& payload, const std::type_info& originType) override;
    bool IsText() const override { return true; }

    std::string WriteSnapshot(const BaseSerializer::PlayRecoveryLevelData& snapshot);
    BaseSerializer::PlayRecoveryLevelData ReadSnapshot(std::string_view jsonString); // throws what is wrong
};

/// Levels as JSON texts, for the level editor, the tools, the mini games and assets/levels.
struct JsonSerializationManager
{
    /// A text that is no level leaves an empty board, and a warning with the text's name. An editor also gets the description.
    static void Load(IGameController& controller, std::string_view jsonString, const std::string& name = {});

    /// For a caller that runs the controller's InitializeBeforeLoad and InitializeAfterLoad itself.
    static void LoadWithoutInitialize(IGameController& controller, std::string_view jsonString, const std::string& name = {});

    static std::string Save(const IGameController& controller);
};

}
