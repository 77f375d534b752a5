/*
 * Turns level records into live tiles, entities, missions and settings, and back again.
 * LevelConverter sets the order and makes the other converters where it needs them; they share one
 * serializer, which holds the payload format, the place named in messages and the counts of nested
 * entities. To load an object, a converter finds its template by index, clones it and fills the
 * clone from the payload. An unknown index is logged and gives null, which the callers pass over
 * or store as an empty slot.
 */
#include "match3/formats/base/LevelConverter.h"

#include "foundation/logging/Debugger.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/Mission.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake::BaseSerializer
{

// These overloads let one template serve three kinds of owner. Only an entity may have no
// parameter; the other two hand out references.
static Parameter* RecordOf(Entity& entity) { return entity.GetParameter(); }
static Parameter* RecordOf(Mission& mission) { return &mission.GetParameter(); }
static Parameter* RecordOf(GlobalSetting& setting) { return &setting.GetParameter(); }

/// Both are of one class.
static void CopyFields(Parameter& source, Parameter& target)
{
    // A dynamic_cast to void* gives the address of the complete object, from which the steps
    // through the base classes below begin.
    void *from = dynamic_cast<void*>(&source), *to = dynamic_cast<void*>(&target);
    // Goes from the class up through its bases and stops at the record that has no base, whose own
    // fields are not copied.
    for (const Description* record = &source.GetDescription(); record->base; record = record->base)
    {
        for (const Field& field : record->fields) field.type().copy(field.In(to), field.In(from));
        // The fields of a base are found from the address of the base part, so both pointers must
        // move along with the record.
        from = record->toBase(from);
        to = record->toBase(to);
    }
}

std::string ISerializer::Where() const
{
    // With level "A" and place "tile 2, 3" the result is " (A, tile 2, 3)". With one of them the
    // comma is dropped, and with neither there are no brackets.
    if (level.empty() && place.empty()) return {};
    return fmt::format(" ({}{}{})", level, level.empty() || place.empty() ? "" : ", ", place);
}

ISerializer::Nesting::Nesting(ISerializer& serializer) : serializer(serializer)
{
    constexpr int deepest = 10, most = 100'000;
    // A constructor that throws is not followed by its destructor, so both limits are tested
    // before either count goes up. At a depth of 10 the next entity is refused.
    if (serializer.depth >= deepest) throw std::length_error("entities in entities in entities");
    if (serializer.entities >= most) throw std::length_error(fmt::format("more than {} entities", most));
    ++serializer.depth;
    ++serializer.entities;
}

template <class Owner> void BaseConverter::ReadParameter(Owner& owner, const Payload& payload, const std::type_info& converter)
{
    try
    {
        TakeParameter(owner, payload, converter);
    }
    catch (const std::exception& error)
    {
        // The exception ends here, so one unreadable parameter doesn't cost the caller its owner.
        LogFailure(error, payload);
    }
}

template <class Owner> void BaseConverter::TakeParameter(Owner& owner, const Payload& payload, const std::type_info& converter)
{
    // The parameter that the owner has from its template decides which class is read, through
    // typeid on the object itself. An owner without one ignores the payload.
    const Parameter* own = RecordOf(owner);
    if (!own) return;
    // A null value is no exception: the owner keeps its parameter, and the warning appears only
    // where the editor has warnings on.
    if (const auto value = serializer.Deserialize(payload, typeid(*own))) owner.SetParameter(*value);
    else NoteFailure("Parameter Deserialize Failed", converter);
}

void BaseConverter::NoteFailure(std::string_view what, const std::type_info& converter) const
{
    if (EditorLogger::EnableLogWarning())
        EditorLogger::LogWarning(fmt::format("<color=yellow>{}: {}<{}></color>{}", what, FullName(converter),
                                             serializer.IsText() ? "string" : "byte[]", serializer.Where()));
}

void BaseConverter::LogFailure(const std::exception& error, const Payload& extraParameter) const
{
    Log::Error(fmt::format("<color=red>Deserialize Failed: {}</color>{}", error.what(), serializer.Where()));
    Log::Error(fmt::format("<color=red>data.extraParameter: {}</color>", Shown(extraParameter)));
}

std::string BaseConverter::Shown(const Payload& payload) const
{
    if (!payload) return {};
    // Bytes are shown by their number alone, as in "12 bytes".
    return serializer.IsText() ? std::string(*payload) : fmt::format("{} bytes", payload->size());
}

// ---- entities

template <class Read> Ref<Entity> EntityConverter::Create(const EntityData& data, Read&& readParameters)
{
    try
    {
        // Lives to the end of the try block and so spans the reading of the parameters, during
        // which further entities may be created with the same serializer.
        const ISerializer::Nesting nesting(serializer);
        const auto& templates = serializer.Initializer().EntityTemplates();
        const auto prototype = templates.find(EntityIndex(data.index));
        if (prototype == templates.end())
        {
            Debugger::Warning(
                fmt::format("Initializer.EntityTemplates Not Contain {}{}", NameOf(EntityIndex(data.index)), serializer.Where()));
            return nullptr;
        }
        // The clone takes what is read, and the template stays as it was for the next entity.
        Ref<Entity> entity = prototype->second->Clone();
        entity->SetDisplayType(data.displayType);
        readParameters(*entity);
        return entity;
    }
    catch (const std::exception& error)
    {
        Debugger::Warning(fmt::format("{}{}", error.what(), serializer.Where()));
        // The limits of Nesting end up here too, so an entity beyond them becomes null instead of
        // stopping the level.
        return nullptr;
    }
}

Ref<Entity> EntityConverter::CreateEntity(const EntityData& data)
{
    return Create(data, [&](Entity& entity) { ReadParameter(entity, data.extraParameter, typeid(EntityConverter)); });
}

Ref<Entity> EntityConverter::CreateEntity(const PlayRecoveryEntityData& data)
{
    return Create(data, [&](Entity& entity) { ReadParameters(entity, data); });
}

Ref<Entity> EntityConverter::CreateEntity(const std::optional<EntityData>& data)
{
    if (data) return CreateEntity(*data);
    Debugger::Warning(fmt::format("There is no entity to read{}", serializer.Where()));
    return nullptr;
}

void EntityConverter::ReadParameters(Entity& entity, const PlayRecoveryEntityData& data)
{
    // Fetched outside the try block, because the messages in the catch block name its class.
    Parameter* const recovery = entity.GetRecoveryParameter();
    try
    {
        // An absent payload leaves the template's parameter in place without a message.
        // ReadParameter, by contrast, hands its payload to the serializer in any case.
        if (data.extraParameter) TakeParameter(entity, data.extraParameter, typeid(EntityConverter));
        if (!recovery || !data.recoveryParameter) return;
        // The values go into the recovery parameter that the entity already has, which is not
        // replaced. Asking for exactly its class is what lets CopyFields treat the two alike.
        if (const auto value = serializer.Deserialize(data.recoveryParameter, typeid(*recovery))) CopyFields(*value, *recovery);
        else NoteFailure("RecoveryParameter Deserialize Failed", typeid(EntityConverter));
    }
    catch (const std::exception& error)
    {
        const auto classOf = [](const Parameter* parameter) { return parameter ? FullName(typeid(*parameter)) : ""; };
        LogFailure(error, data.extraParameter);
        Log::Error(fmt::format("<color=red>data.parameterType: {}</color>", classOf(entity.GetParameter())));
        Log::Error(fmt::format("<color=red>data.recoveryParameter: {}</color>", Shown(data.recoveryParameter)));
        Log::Error(fmt::format("<color=red>data.recoveryParameterType: {}</color>", classOf(recovery)));
    }
}

EntityData EntityConverter::Serialize(Entity* entity)
{
    EntityData data;
    // A null entity gives a record with its default values, so a mission without an entity can
    // still be written.
    if (entity) Serialize(data, *entity);
    else Debugger::Warning(fmt::format("There is no entity to write{}", serializer.Where()));
    return data;
}

void EntityConverter::WriteKind(EntityData& data, Entity& entity)
{
    // OnSerialize has to run before the parameter is turned into a payload, which is why both
    // Serialize methods call WriteKind first.
    if (Parameter* parameter = entity.GetParameter()) Guard([&] { parameter->OnSerialize(); });
    data.index = int(entity.Index());
    data.displayType = entity.DisplayType();
}

void EntityConverter::Serialize(EntityData& data, Entity& entity)
{
    WriteKind(data, entity);
    data.extraParameter = serializer.Serialize(entity.GetParameter());
}

void EntityConverter::Serialize(PlayRecoveryEntityData& data, Entity& entity)
{
    WriteKind(data, entity);
    // Without a parameter the payload stays unset, and ReadParameters skips it when the snapshot
    // is loaded.
    if (const Parameter* parameter = entity.GetParameter()) data.extraParameter = serializer.Serialize(parameter);
    if (const Parameter* recovery = entity.GetRecoveryParameter()) data.recoveryParameter = serializer.Serialize(recovery);
}

// ---- missions

Ref<Mission> MissionConverter::CreateMission(const MissionData& data)
{
    return Guard([&]() -> Ref<Mission>
    {
        const auto& templates = serializer.Initializer().MissionTemplates();
        const auto prototype = templates.find(MissionIndex(data.missionIndex));
        if (prototype == templates.end())
        {
            Log::Error(
                fmt::format("<color=red>CreateMission Failed: {}</color>{}", NameOf(MissionIndex(data.missionIndex)), serializer.Where()));
            return nullptr;
        }
        Ref<Mission> mission = prototype->second->Clone();
        // An entity that can't be created arrives as null; the mission itself is kept.
        mission->SetMissionEntity(EntityConverter(serializer).CreateEntity(data.entityData));
        ReadParameter(*mission, data.extraParameter, typeid(MissionConverter));
        return mission;
    });
}

Ref<Mission> MissionConverter::CreateMission(const PlayRecoveryMissionData& data)
{
    // The cast picks the overload for the plain record. Without it this method would call itself
    // without end.
    Ref<Mission> mission = CreateMission(static_cast<const MissionData&>(data));
    if (mission.Get()) mission->SetInitialGoalCount(data.initialGoalCount);
    return mission;
}

MissionData MissionConverter::Serialize(const Mission& mission)
{
    MissionData data;
    Serialize(data, mission);
    return data;
}

void MissionConverter::Serialize(MissionData& data, const Mission& mission)
{
    data.missionIndex = int(mission.Index());
    data.extraParameter = serializer.Serialize(&mission.GetParameter());
    data.entityData = EntityConverter(serializer).Serialize(mission.MissionEntity());
}

void MissionConverter::Serialize(PlayRecoveryMissionData& data, const Mission& mission)
{
    // Cast for the same reason as on loading: the overload for the snapshot would choose itself.
    Serialize(static_cast<MissionData&>(data), mission);
    data.initialGoalCount = mission.GetInitialGoalCount();
}

// ---- settings

Ref<GlobalSetting> GlobalSettingConverter::CreateGlobalSetting(const GlobalSettingData& data)
{
    const auto& templates = serializer.Initializer().GlobalSettings();
    // The settings come as a list and not as a map, so the index is looked for in each one.
    const auto prototype =
        std::ranges::find(templates, GlobalSettingIndex(data.index), [](const Ref<GlobalSetting>& setting) { return setting->Index(); });
    if (prototype == templates.end())
    {
        Debugger::Warning(fmt::format("<color=red>Initializer.CreateGlobalSetting Not Contain {}</color>{}",
                                      NameOf(GlobalSettingIndex(data.index)), serializer.Where()));
        return nullptr;
    }
    Ref<GlobalSetting> setting = (*prototype)->Clone();
    ReadParameter(*setting, data.extraParameter, typeid(GlobalSettingConverter));
    return setting;
}

GlobalSettingData GlobalSettingConverter::Serialize(const GlobalSetting& setting)
{
    GlobalSettingData data;
    data.index = int(setting.Index());
    data.extraParameter = serializer.Serialize(&setting.GetParameter());
    return data;
}

// ---- tiles

template <class EntityRecord> void TileConverter::Deserialize(const TileRecord<EntityRecord>& data, Tile& tile)
{
    tile.SetVisible(data.visible);
    tile.SetCanPassThroughPiece(data.canPassThroughPiece);

    Tile::Directions directions;
    // Stops at the capacity, so a longer list in the data is cut short.
    if (data.dropDirections)
        for (size_t i = 0; i < std::min(data.dropDirections->size(), directions.capacity()); ++i)
            directions.push_back(Direction((*data.dropDirections)[i]));
    // A record with no list, or with an empty one, falls back on its single direction, so the tile
    // has at least one.
    if (directions.empty()) directions.push_back(Direction(data.dropDirection));
    tile.SetDropDirections(directions);

    // Visibility and directions are already set at this point, so such a tile is only left without
    // entities.
    if (!data.entities) return Debugger::Warning(fmt::format("A list of entities is missing{}", serializer.Where()));
    try
    {
        for (const EntityRecord& entityData : *data.entities)
        {
            const Ref<Entity> entity = EntityConverter(serializer).CreateEntity(entityData);
            if (!entity.Get()) continue;
            // The first entity on a layer wins. A second is reported and dropped, so
            // AddOrUpdateEntity is reached only while the layer is free.
            if (tile.HasLayer(entity->GetLayer()))
                Debugger::Warning(fmt::format("Layer entity already have: {}{}", entity->ToString(), serializer.Where()));
            else tile.AddOrUpdateEntity(entity);
        }
    }
    catch (const std::exception& error)
    {
        Log::Error(fmt::format("<color=red>Entity Conversion Failed: {} </color>{}", error.what(), serializer.Where()));
        // Logged here, where the place is known, and passed on to the Guard that LoadTiles puts
        // around each tile.
        throw;
    }
}

template <class EntityRecord> void TileConverter::Serialize(TileRecord<EntityRecord>& data, const Tile& tile)
{
    data.visible = tile.Visible();
    data.canPassThroughPiece = tile.CanPassThroughPiece();
    std::vector<int>& directions = data.dropDirections.emplace();
    for (Direction direction : tile.DropDirections()) directions.push_back(int(direction));
    // Makes the list even for a bare tile, because loading reports an absent one as missing.
    std::vector<EntityRecord>& entities = data.entities.emplace();
    for (Entity* entity : tile.Entities())
        if (entity->CanSerialize(tile)) EntityConverter(serializer).Serialize(entities.emplace_back(), *entity);
}

// ---- the level

void LevelConverter::LoadLevel(const LevelData& data, IGameController& controller) { Load(data, controller, data.allowedMove); }
// A snapshot holds both the moves left and the moves at the start. A plain level has one number,
// which serves for both.
void LevelConverter::LoadLevel(const PlayRecoveryLevelData& data, IGameController& controller)
{
    Load(data, controller, data.initialAllowedMove);
}

template <class Level> void LevelConverter::Load(const Level& data, IGameController& controller, int initialAllowedMove)
{
    controller.SetWidth(data.width);
    controller.SetHeight(data.height);
    controller.SetAuthor(data.author);
    Guard([&] { LoadTiles(data, controller); });
    Guard([&] { controller.SetAllowedMove(data.allowedMove); }); // which many hear
    controller.SetInitialAllowedMove(initialAllowedMove);
    Guard([&] { LoadMissions(data, controller); });
    // Settings come last, since InitializeAfterLoad is handed the controller and may look at the
    // tiles, moves and missions loaded before.
    Guard([&] { LoadGlobalSettings(data, controller); });
}

template <class Level> void LevelConverter::LoadTiles(const Level& data, IGameController& controller)
{
    // Cleared so that a warning here doesn't name the place of an earlier step.
    serializer.SetPlace({});
    // The width divides the index below, so a width under 1 is accepted only when there are no
    // tiles to place.
    if (!data.tiles || (data.width < 1 && !data.tiles->empty()))
    {
        Debugger::Warning(fmt::format("A level without tiles: {}{}", data.ToString(), serializer.Where()));
        return;
    }
    TileConverter converter(serializer);
    for (int i = 0; i < int(data.tiles->size()); ++i)
    {
        // Tiles are stored row by row: with a width of 9, index 21 becomes x 3, y 2.
        const int x = i % data.width, y = i / data.width;
        serializer.SetPlace(fmt::format("tile {}, {}", x, y));
        const Ref<Tile> tile = controller.CreateTile(x, y);
        // The Guard covers the reading of this one tile; adding it to the board is a step of its
        // own.
        Guard([&] { converter.Deserialize((*data.tiles)[size_t(i)], *tile); });
        controller.GetBoard().Add(tile);
    }
}

template <class Level> void LevelConverter::LoadMissions(const Level& data, IGameController& controller)
{
    serializer.SetPlace({});
    if (!data.missions) return Debugger::Warning(fmt::format("A list of missions is missing{}", serializer.Where()));
    std::vector<Ref<Mission>> missions;
    for (const auto& missionData : *data.missions)
    {
        serializer.SetPlace(fmt::format("mission {}", missions.size() + 1));
        // A mission that failed is pushed as null, so the later ones keep their positions and the
        // numbers in the messages follow the data.
        missions.push_back(MissionConverter(serializer).CreateMission(missionData));
    }
    // Fits the list to the number of slots in the game. With 4 slots and 2 missions read, two null
    // ones are added; with 5 read, the last is dropped.
    missions.resize(size_t(controller.Initializer().MissionCount()));
    controller.SetMissions(std::move(missions));
}

template <class Level> void LevelConverter::LoadGlobalSettings(const Level& data, IGameController& controller)
{
    for (size_t i = 0; i < data.globalSettings.size(); ++i)
    {
        serializer.SetPlace(fmt::format("setting {}", i + 1));
        // Guarded one at a time, so the loop deals with each setting on its own.
        const Ref<GlobalSetting> loaded =
            Guard([&] { return GlobalSettingConverter(serializer).CreateGlobalSetting(data.globalSettings[i]); });
        if (!loaded.Get()) continue;
        const auto& settings = controller.GlobalSettings();
        const auto match = std::ranges::find_if(settings, [&](const Ref<GlobalSetting>& own) { return own->IsEqual(loaded.Get()); });
        if (match == settings.end()) continue; // the game's settings are all that a level can have
        // The controller's own setting stays and takes over only the parameter, which must be in
        // place before InitializeAfterLoad runs.
        Guard([&]
        {
            (*match)->SetParameter(loaded->GetParameter());
            (*match)->InitializeAfterLoad(controller);
        });
    }
}

LevelData LevelConverter::Save(const IGameController& controller) { return SaveAs<LevelData>(controller); }

PlayRecoveryLevelData LevelConverter::SaveSnapshot(const IPlayGameController& controller)
{
    auto data = SaveAs<PlayRecoveryLevelData>(controller);
    data.initialAllowedMove = controller.InitialAllowedMove();
    // One index serves both lists because SaveAs writes a record for each setting, in the
    // controller's order and without gaps.
    for (size_t i = 0; i < data.globalSettings.size(); ++i)
        if (controller.CurrentCameraDetailParameter() && controller.GlobalSettings()[i]->Index() == GlobalSettingIndex::CAMERA)
            data.globalSettings[i] = SerializeStagesAhead(controller, *controller.GlobalSettings()[i]);
    return data;
}

/// A level begins with the first stage that it has, and takes its window for the whole of it, also where a chase has moved on.
GlobalSettingData LevelConverter::SerializeStagesAhead(const IPlayGameController& controller, const GlobalSetting& camera)
{
    // The stages are cut from a clone, so the running game keeps its full list.
    const Ref<GlobalSetting> ahead = camera.Clone();
    auto& stages = dynamic_cast<CameraGlobalSetting&>(*ahead).parameter.cameraDetails;
    const auto& all = dynamic_cast<const CameraGlobalSetting&>(camera).parameter.cameraDetails;
    // The current stage must be an element of this same list, for its distance from the start is
    // the number of stages dropped: at the third stage the first two go. SaveSnapshot has made
    // sure that it is not null.
    stages.erase(stages.begin(), stages.begin() + (controller.CurrentCameraDetailParameter() - all.data()));
    for (CameraDetailParameter& stage : stages)
    {
        stage.x = stage.initialX;
        stage.y = stage.initialY;
    }
    return GlobalSettingConverter(serializer).Serialize(*ahead);
}

template <class Level> Level LevelConverter::SaveAs(const IGameController& controller)
{
    Level data;
    data.width = controller.Width();
    data.height = controller.Height();
    data.allowedMove = controller.GetAllowedMove();
    data.author = controller.Author();
    // Made even for a board without tiles, since loading treats an absent list as a fault in the
    // level.
    data.tiles.emplace().reserve(controller.Tiles().size());
    for (const Tile* tile : controller.Tiles()) TileConverter(serializer).Serialize(data.tiles->emplace_back(), *tile);
    data.missions.emplace();
    // Empty slots are not written, so gaps close up: a mission, a null and another mission are
    // saved as two and load into the first two slots.
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission.Get()) MissionConverter(serializer).Serialize(data.missions->emplace_back(), *mission);
    for (const Ref<GlobalSetting>& setting : controller.GlobalSettings())
        data.globalSettings.push_back(GlobalSettingConverter(serializer).Serialize(*setting));
    return data;
}

}
