/*
 * Sets up a level around its board and answers questions about what lies on it. Loading has two
 * halves: InitializeBeforeLoad empties the board and takes fresh settings, then, once the level's
 * content is in place, InitializeAfterLoad initializes tiles, entities, missions and settings in
 * turn. Missions and settings are cloned wherever they are taken over, so that no two controllers
 * change the same object. New entities are clones too, made from the initializer's templates.
 */
#include "match3/play/GameController.h"

#include "match3/model/SpawnPieceGlobalSetting.h"

using namespace Engine;

namespace Gildrake
{

GameController::GameController(const GameController& other)
    : IGameController(other), allowedMove(other.allowedMove), initializer(other.initializer), author(other.author),
      initialAllowedMove(other.initialAllowedMove)
{
    missions.reserve(other.missions.size());
    // An empty place stays empty in the copy, so missions keep their positions.
    for (const Ref<Mission>& mission : other.missions) missions.push_back(mission.Get() ? CopyOf(*mission) : nullptr);
    globalSettings.reserve(other.globalSettings.size());
    for (const Ref<GlobalSetting>& setting : other.globalSettings) globalSettings.push_back(CopyOf(*setting));
}

void GameController::SetAllowedMove(int value)
{
    allowedMove = value;
    // Told after the field is set, so a hook that asks for the allowed moves already sees the new
    // number.
    OnChangeAllowedMove(value);
}

void GameController::AddAllowedMove(int addValue)
{
    // With 10 moves, adding 5 reports 15; adding 0 or -2 changes nothing and reports nothing.
    if (addValue >= 1) SetAllowedMove(allowedMove + addValue);
}

// ---- loading

void GameController::InitializeBeforeLoad()
{
    board.Clear();
    missions.clear();
    Guard([&] { InitializeGlobalSettings(); });
}

void GameController::InitializeGlobalSettings()
{
    // Gathered aside first: if a copy throws, the settings held so far stay whole.
    std::vector<Ref<GlobalSetting>> copies;
    for (const Ref<GlobalSetting>& setting : Initializer().GlobalSettings()) copies.push_back(CopyOf(*setting));
    globalSettings = std::move(copies);
}

void GameController::InitializeAfterLoad()
{
    Guard([&] { OnLoadStarted(); });
    Guard([&] { InitializeAfterLoadTiles(); });
    Guard([&] { InitializeAfterCreateEntity(); });
    Guard([&] { InitializeAfterLoadMissions(); });
    Guard([&] { InitializeAfterLoadGlobalSettings(); });
    Guard([&] { OnLoadCompleted(); });
}

void GameController::InitializeAfterLoadTiles()
{
    // The shape comes before the hooks, and each of the three passes ends before the next begins.
    // So the tiles are announced before any entity, and an entity's load hook has run before any
    // entity is sent out.
    board.CalculateShape();
    for (Tile* tile : Tiles()) OnCreateTile(*tile);
    // A snapshot is walked, so the hook may add or remove entities on the tile without upsetting
    // the loop.
    for (Tile* tile : Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) Guard([&] { entity->OnCreateAfterLoad(*this, *tile); });
    // Taken anew, so entities that the previous pass added are sent as well. The flags mark them
    // as part of loading and keep them out of the missions.
    for (Tile* tile : Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) SendCreateEntity(*tile, *entity, true, true);
}

void GameController::InitializeAfterCreateEntity()
{
    // By now the entities have had their load hook and been sent, so this one can rely on its
    // neighbours being there.
    for (Tile* tile : Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) Guard([&] { entity->InitializeAfterCreateEntity(*this, *tile); });
}

void GameController::InitializeAfterLoadMissions()
{
    for (const Ref<Mission>& mission : missions)
    {
        if (!mission.Get()) continue;
        // A mission whose setup throws is still announced in the next line.
        Guard([&] { mission->AfterInitialize(*this, Tiles()); });
        OnCreateMission(*mission);
    }
}

void GameController::InitializeAfterLoadGlobalSettings()
{
    for (const Ref<GlobalSetting>& setting : globalSettings)
        if (setting.Get()) Guard([&] { setting->AfterInitialize(*this); });
}

// ---- creating

Ref<Tile> GameController::CreateTile(int x, int y) { return Initializer().CreateTile(*this, x, y); }

Ref<Entity> GameController::CreateEntity(EntityIndex index)
{
    const auto& templates = Initializer().EntityTemplates();
    const auto prototype = templates.find(index);
    // Null for an index without a template. The template itself is never handed out, as changes to
    // it would show in later clones.
    return prototype == templates.end() ? nullptr : prototype->second->Clone();
}

SpawnPieceGlobalSetting* GameController::GetSpawnPieceGlobalSetting(const Entity& entity) const
{
    for (const Ref<GlobalSetting>& setting : globalSettings)
    {
        // The index is checked first, so the cast is tried only on spawn settings.
        auto* spawn = setting->Index() == GlobalSettingIndex::SPAWN_PIECE ? CachedCast<SpawnPieceGlobalSetting>(setting.Get()) : nullptr;
        const Entity* spawned = spawn ? spawn->parameter.creatorEntity.Get() : nullptr;
        if (!spawned) continue;
        // An entity that separates its settings by display type needs the creator entity's own
        // test; for the others the same index is enough. The first setting that fits wins, and it
        // stays owned by this controller.
        if (entity.SeparateSpawnSettingByDisplayType() ? spawned->IsValidCreation(entity) : spawned->Index() == entity.Index())
            return spawn;
    }
    return nullptr;
}

// ---- counting

/// Entities that cover a rectangle are counted where their root is; of the others, the tiles that hold one.
template <class Test> static int CountEntities(const std::vector<Tile*>& tiles, bool isRect, Test&& test)
{
    int count = 0;
    for (const Tile* tile : tiles)
    {
        // For a covering entity, tiles without one can be skipped early.
        if (isRect && !tile->HasRect()) continue;
        for (const Entity* entity : tile->Entities())
        {
            if (!test(*tile, *entity)) continue;
            if (!isRect)
            {
                ++count;
                // One hit settles the tile: two matching entities on it count as 1.
                break;
            }
            // An entity over 2x2 tiles may be met on all four, but only its root tile adds to the
            // count, so it makes 1 and not 4.
            if (const IRect* rect = entity->As<IRect>(); rect && rect->IsRootTile(*tile)) ++count;
        }
    }
    return count;
}

int GameController::GetEntityCount(EntityIndex entityIndex) const
{
    const auto& templates = Initializer().EntityTemplates();
    const auto prototype = templates.find(entityIndex);
    // Only an index is given, so the template tells whether the entity covers a rectangle. An
    // index without a template is counted by tiles.
    const bool isRect = prototype != templates.end() && prototype->second->As<IRect>();
    return CountEntities(Tiles(), isRect, [&](const Tile&, const Entity& entity) { return entity.Index() == entityIndex; });
}

int GameController::GetEntityCount(const Entity& entity) const
{
    // Narrower than counting by index: the entity's own comparison decides what is equal.
    return CountEntities(Tiles(), entity.As<IRect>(), [&](const Tile&, const Entity& other) { return other.CompareTo(&entity) == 0; });
}

int GameController::GetEntityCountOfMission(const Entity& missionEntity) const
{
    // The tile goes into the test too, so whether an entity counts may depend on where it lies.
    return CountEntities(Tiles(), missionEntity.As<IRect>(),
                         [&](const Tile& tile, const Entity& entity) { return entity.IsValidMission(&tile, missionEntity); });
}

std::vector<Tile*> GameController::GetTilesByEntityIndex(EntityIndex entityIndex) const
{
    std::vector<Tile*> found;
    // In board order, each tile once, however many such entities it holds.
    std::ranges::copy_if(Tiles(), std::back_inserter(found), [&](const Tile* tile) { return tile->HasEntity(entityIndex); });
    return found;
}

}
