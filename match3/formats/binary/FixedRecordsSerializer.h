#pragma once

#include "match3/formats/base/LevelConverter.h"

namespace Gildrake::FixedRecordSerializer
{

using BaseSerializer::ISerializer;
using BaseSerializer::LevelData;
using BaseSerializer::Payload;
using Q7NModule::FixedRecords::Bytes;

/// The binary form: each parameter is a record of its own. Which fields it has, ParameterRecords.cpp says.
class FixedRecordsSerializer final : public ISerializer
{
public:
    using ISerializer::ISerializer;
    Payload Serialize(const Parameter* value) override;
    std::unique_ptr<Parameter> Deserialize(const Payload& payload, const std::type_info& originType) override;
    bool IsText() const override { return false; }
};

/// Level files as the game ships and downloads them.
struct FixedRecordsSerializationManager
{
    /// Bytes that are no level leave an empty board, and a warning with the file's name.
    static void Load(IGameController& controller, std::string_view bytes, const std::string& name = {});

    /// For a caller that runs the controller's InitializeBeforeLoad and InitializeAfterLoad itself.
    static void LoadWithoutInitialize(IGameController& controller, std::string_view bytes, const std::string& name = {});

    /// Its two halves: the first may run on any thread.
    static std::optional<LevelData> Read(std::string_view bytes, const std::string& name);
    static void Fill(IGameController& controller, const LevelData& level, const std::string& name);

    static Bytes Save(const IGameController& controller);
};

}
