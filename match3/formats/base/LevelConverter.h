#pragma once

#include "match3/formats/base/LevelRecords.h"
#include "match3/model/Parameter.h"

// From the records of a level to the board of a controller and back, whatever form the file has. A wrong entity, mission or setting is
// left out with a warning that says where it stands, and the rest of the level is there.

namespace Gildrake::BaseSerializer
{

class ParameterTable;

/// Encodes the records of entities, missions and settings in one of the forms. One serves one level, and knows where in it the
/// converters are.
class ISerializer
{
public:
    explicit ISerializer(IGameInitializer& initializer, std::string level = {}, const ParameterTable* additions = nullptr)
        : initializer(initializer), level(std::move(level)), additions(additions)
    {}
    ISerializer(const ISerializer&) = delete;

    /// Absent for null and for what cannot be written; then the log says why.
    virtual Payload Serialize(const Parameter* value) = 0;

    /// A new record of this class; null when there is none in the payload, and then the log says why.
    virtual std::unique_ptr<Parameter> Deserialize(const Payload& payload, const std::type_info& originType) = 0;

    /// Whose prototypes the converters copy.
    IGameInitializer& Initializer() const { return initializer; }

    /// The classes of parameters that it converts besides those of its form, or null.
    const ParameterTable* Additions() const { return additions; }

    /// Payloads are texts; otherwise they are bytes.
    virtual bool IsText() const = 0;

    /// " (MASTER/12.bytes, tile 3, 4)", behind messages.
    std::string Where() const;
    void SetPlace(std::string value) { place = std::move(value); }

    /// Held while an entity is read, since records hold entities that have records. Damaged bytes could go on like that for ever.
    class Nesting
    {
    public:
        explicit Nesting(ISerializer& serializer); // throws when it is too deep, or in all too much
        ~Nesting() { --serializer.depth; }

    private:
        ISerializer& serializer;
    };

protected:
    ~ISerializer() = default;

private:
    IGameInitializer& initializer;
    std::string level, place;
    const ParameterTable* additions;
    int depth = 0, entities = 0;
};

class BaseConverter
{
public:
    explicit BaseConverter(ISerializer& serializer) : serializer(serializer) {}

protected:
    /// The owner keeps the record of its prototype when the payload has none.
    template <class Owner> void ReadParameter(Owner& owner, const Payload& payload, const std::type_info& converter);
    template <class Owner> void TakeParameter(Owner& owner, const Payload& payload, const std::type_info& converter); // which may throw

    void NoteFailure(std::string_view what, const std::type_info& converter) const;
    void LogFailure(const std::exception& error, const Payload& extraParameter) const;
    std::string Shown(const Payload& payload) const;

    ISerializer& serializer;
};

class EntityConverter : public BaseConverter
{
public:
    using BaseConverter::BaseConverter;
    // Null, with a warning, for no record, for a kind that the game does not have, and when it fails.
    Ref<Entity> CreateEntity(const EntityData& data);
    Ref<Entity> CreateEntity(const PlayRecoveryEntityData& data);
    Ref<Entity> CreateEntity(const std::optional<EntityData>& data);

    EntityData Serialize(Entity* entity); // an empty record, with a warning, for null
    void Serialize(EntityData& data, Entity& entity);
    void Serialize(PlayRecoveryEntityData& data, Entity& entity);

private:
    template <class Read> Ref<Entity> Create(const EntityData& data, Read&& readParameters);
    void ReadParameters(Entity& entity, const PlayRecoveryEntityData& data);
    static void WriteKind(EntityData& data, Entity& entity);
};

class MissionConverter : public BaseConverter
{
public:
    using BaseConverter::BaseConverter;
    Ref<Mission> CreateMission(const MissionData& data);
    Ref<Mission> CreateMission(const PlayRecoveryMissionData& data);
    MissionData Serialize(const Mission& mission);
    void Serialize(MissionData& data, const Mission& mission);
    void Serialize(PlayRecoveryMissionData& data, const Mission& mission);
};

class GlobalSettingConverter : public BaseConverter
{
public:
    using BaseConverter::BaseConverter;
    Ref<GlobalSetting> CreateGlobalSetting(const GlobalSettingData& data);
    GlobalSettingData Serialize(const GlobalSetting& setting);
};

class TileConverter : public BaseConverter
{
public:
    using BaseConverter::BaseConverter;
    template <class EntityRecord> void Deserialize(const TileRecord<EntityRecord>& data, Tile& tile);
    template <class EntityRecord> void Serialize(TileRecord<EntityRecord>& data, const Tile& tile);
};

/// Whoever loads a level calls the controller's InitializeBeforeLoad before and InitializeAfterLoad after.
class LevelConverter : public BaseConverter
{
public:
    using BaseConverter::BaseConverter;
    void LoadLevel(const LevelData& data, IGameController& controller);
    void LoadLevel(const PlayRecoveryLevelData& data, IGameController& controller);
    LevelData Save(const IGameController& controller); // with the moves that are left now
    PlayRecoveryLevelData SaveSnapshot(const IPlayGameController& controller);

private:
    template <class Level> void Load(const Level& data, IGameController& controller, int initialAllowedMove);
    template <class Level> void LoadTiles(const Level& data, IGameController& controller);
    template <class Level> void LoadMissions(const Level& data, IGameController& controller);
    template <class Level> void LoadGlobalSettings(const Level& data, IGameController& controller);
    template <class Level> Level SaveAs(const IGameController& controller);
    GlobalSettingData SerializeStagesAhead(const IPlayGameController& controller, const GlobalSetting& camera);
};

}
