#include "match3/formats/base/LevelConverter.h"

#include "match3/model/EditorLogger.h"
#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake::BaseSerializer
{

static Parameter* RecordOf(Entity& entity) { return entity.GetParameter(); }
static Parameter* RecordOf(Mission& mission) { return &mission.GetParameter(); }
static Parameter* RecordOf(GlobalSetting& setting) { return &setting.GetParameter(); }

std::string ISerializer::Where() const
{
    if (level.empty() && place.empty()) return {};
    return fmt::format(" ({}{}{})", level, level.empty() || place.empty() ? "" : ", ", place);
}

ISerializer::Nesting::Nesting(ISerializer& serializer) : serializer(serializer)
{
    constexpr int deepest = 10, most = 100'000;
    if (serializer.depth >= deepest) throw std::length_error("entities in entities in entities");
    if (serializer.entities >= most) throw std::length_error(fmt::format("more than {} entities", most));
    ++serializer.depth;
    ++serializer.entities;
}

template <class Owner> void BaseConverter::ReadParameter(Owner& owner, const Payload& payload)
{
    const Parameter* own = RecordOf(owner);
    if (!own) return;
    try
    {
        if (const auto value = serializer.Deserialize(payload, typeid(*own))) owner.SetParameter(*value);
        else if (EditorLogger::EnableLogWarning())
            EditorLogger::LogWarning(
                fmt::format("<color=yellow>Parameter Deserialize Failed: {}</color>{}", FullName(typeid(*own)), serializer.Where()));
    }
    catch (const std::exception& error)
    {
        Log::Error(fmt::format("<color=red>Deserialize Failed: {}</color>{}", error.what(), serializer.Where()));
        Log::Error(fmt::format("<color=red>data.extraParameter: {} bytes</color>", payload ? payload->size() : 0));
    }
}

// ---- entities

Ref<Entity> EntityConverter::CreateEntity(const EntityData& data)
{
    const ISerializer::Nesting nesting(serializer);
    const auto& templates = serializer.Initializer().EntityTemplates();
    const auto prototype = templates.find(EntityIndex(data.index));
    if (prototype == templates.end())
    {
        Log::Warning(fmt::format("Initializer.EntityTemplates Not Contain {}{}", NameOf(EntityIndex(data.index)), serializer.Where()));
        return nullptr;
    }
    Ref<Entity> entity = prototype->second->Clone();
    entity->SetDisplayType(data.displayType);
    ReadParameter(*entity, data.extraParameter);
    return entity;
}

EntityData EntityConverter::Serialize(Entity* entity)
{
    EntityData data;
    if (!entity) return data;
    if (Parameter* parameter = entity->GetParameter()) Guard([&] { parameter->OnSerialize(); });
    data.index = int(entity->Index());
    data.displayType = entity->DisplayType();
    data.extraParameter = serializer.Serialize(entity->GetParameter());
    return data;
}

// ---- missions

Ref<Mission> MissionConverter::CreateMission(const MissionData& data)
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
    mission->SetMissionEntity(data.entityData ? EntityConverter(serializer).CreateEntity(*data.entityData) : nullptr);
    ReadParameter(*mission, data.extraParameter);
    return mission;
}

MissionData MissionConverter::Serialize(const Mission& mission)
{
    MissionData data;
    data.missionIndex = int(mission.Index());
    data.extraParameter = serializer.Serialize(&mission.GetParameter());
    data.entityData = EntityConverter(serializer).Serialize(mission.MissionEntity());
    return data;
}

// ---- settings

Ref<GlobalSetting> GlobalSettingConverter::CreateGlobalSetting(const GlobalSettingData& data)
{
    const auto& templates = serializer.Initializer().GlobalSettings();
    const auto prototype =
        std::ranges::find(templates, GlobalSettingIndex(data.index), [](const Ref<GlobalSetting>& setting) { return setting->Index(); });
    if (prototype == templates.end())
    {
        Log::Warning(fmt::format("<color=red>Initializer.CreateGlobalSetting Not Contain {}</color>{}",
                                 NameOf(GlobalSettingIndex(data.index)), serializer.Where()));
        return nullptr;
    }
    Ref<GlobalSetting> setting = (*prototype)->Clone();
    ReadParameter(*setting, data.extraParameter);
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

void TileConverter::Deserialize(const TileData& data, Tile& tile)
{
    tile.SetVisible(data.visible);
    tile.SetCanPassThroughPiece(data.canPassThroughPiece);

    Tile::Directions directions;
    if (data.dropDirections)
        for (size_t i = 0; i < std::min(data.dropDirections->size(), directions.capacity()); ++i)
            directions.push_back(Direction((*data.dropDirections)[i]));
    if (directions.empty()) directions.push_back(Direction(data.dropDirection));
    tile.SetDropDirections(directions);

    for (const EntityData& entityData : data.entities)
    {
        const Ref<Entity> entity = Guard([&] { return EntityConverter(serializer).CreateEntity(entityData); });
        if (!entity.Get()) continue;
        if (tile.HasLayer(entity->GetLayer()))
            Log::Warning(fmt::format("Layer entity already have: {}{}", entity->ToString(), serializer.Where()));
        else tile.AddOrUpdateEntity(entity);
    }
}

TileData TileConverter::Serialize(const Tile& tile)
{
    TileData data;
    data.visible = tile.Visible();
    data.canPassThroughPiece = tile.CanPassThroughPiece();
    std::vector<int>& directions = data.dropDirections.emplace();
    for (Direction direction : tile.DropDirections()) directions.push_back(int(direction));
    for (Entity* entity : tile.Entities())
        if (entity->CanSerialize(tile)) data.entities.push_back(EntityConverter(serializer).Serialize(entity));
    return data;
}

// ---- the level

void LevelConverter::LoadLevel(const LevelData& data, IGameController& controller)
{
    controller.SetWidth(data.width);
    controller.SetHeight(data.height);
    controller.SetAuthor(data.author.value_or(""));
    Guard([&] { LoadTiles(data, controller); });
    controller.SetAllowedMove(data.allowedMove);
    controller.SetInitialAllowedMove(data.allowedMove);
    Guard([&] { LoadMissions(data, controller); });
    Guard([&] { LoadGlobalSettings(data, controller); });
}

void LevelConverter::LoadTiles(const LevelData& data, IGameController& controller)
{
    serializer.SetPlace({});
    if (data.tiles.empty() || data.width < 1)
    {
        Log::Warning(fmt::format("A level without tiles: {}{}", data.ToString(), serializer.Where()));
        return;
    }
    TileConverter converter(serializer);
    for (int i = 0; i < int(data.tiles.size()); ++i)
    {
        const int x = i % data.width, y = i / data.width;
        serializer.SetPlace(fmt::format("tile {}, {}", x, y));
        const Ref<Tile> tile = controller.CreateTile(x, y);
        Guard([&] { converter.Deserialize(data.tiles[size_t(i)], *tile); });
        controller.GetBoard().Add(tile);
    }
}

void LevelConverter::LoadMissions(const LevelData& data, IGameController& controller)
{
    std::vector<Ref<Mission>> missions(size_t(controller.Initializer().MissionCount()));
    for (size_t i = 0; i < std::min(missions.size(), data.missions.size()); ++i)
    {
        serializer.SetPlace(fmt::format("mission {}", i + 1));
        missions[i] = Guard([&] { return MissionConverter(serializer).CreateMission(data.missions[i]); });
    }
    controller.SetMissions(std::move(missions));
}

void LevelConverter::LoadGlobalSettings(const LevelData& data, IGameController& controller)
{
    for (size_t i = 0; i < data.globalSettings.size(); ++i)
    {
        serializer.SetPlace(fmt::format("setting {}", i + 1));
        const Ref<GlobalSetting> loaded =
            Guard([&] { return GlobalSettingConverter(serializer).CreateGlobalSetting(data.globalSettings[i]); });
        if (!loaded.Get()) continue;
        const auto& settings = controller.GlobalSettings();
        const auto match = std::ranges::find_if(settings, [&](const Ref<GlobalSetting>& own) { return own->IsEqual(loaded.Get()); });
        if (match == settings.end()) continue; // the game's settings are all that a level can have
        Guard([&]
        {
            (*match)->SetParameter(loaded->GetParameter());
            (*match)->InitializeAfterLoad(controller);
        });
    }
}

LevelData LevelConverter::Save(const IGameController& controller)
{
    LevelData data;
    data.width = controller.Width();
    data.height = controller.Height();
    data.allowedMove = controller.GetAllowedMove();
    if (!controller.Author().empty()) data.author = controller.Author();
    for (const Tile* tile : controller.Tiles()) data.tiles.push_back(TileConverter(serializer).Serialize(*tile));
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission.Get()) data.missions.push_back(MissionConverter(serializer).Serialize(*mission));
    for (const Ref<GlobalSetting>& setting : controller.GlobalSettings())
        data.globalSettings.push_back(GlobalSettingConverter(serializer).Serialize(*setting));
    return data;
}

}
