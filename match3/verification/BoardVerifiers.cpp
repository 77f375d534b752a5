/*
 * Checks a level for settings and placements that do not fit together. Each verifier reads the
 * board, the missions or the global settings through the controller and adds what it finds to the
 * result: errors and warnings, many with a second text in English. The verifiers share no state
 * and do not rely on one another's results, so their order does not matter. The time bomb creation
 * check rests on two helpers that look into creators and mystery pieces.
 */
#include "match3/verification/BoardVerifiers.h"

#include "match3/blockers/Puzzle.h"
#include "match3/blockers/TimeBombPiece.h"
#include "match3/gimmicks/RectLocks.h"
#include "match3/matching/Creator.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

// ---- what may share a tile

void ShadePlacementVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    using enum EntityIndex;
    // An entity that must not lie under a shade is added here; the loop below needs no change. A
    // tile is reported once, however many of these it holds.
    constexpr EntityIndex cannotPlaceEntityIndices[] = {CREATOR_PIECE,
                                                        MAKE_GROW_PIECE,
                                                        GENERATE_GROW_PIECE,
                                                        PERMANENT_ROAD,
                                                        PERMANENT_BLOCKER_PIECE,
                                                        PERMANENT_PIECE_SPREADER,
                                                        PERMANENT_NORMAL_PIECE_SPREADER};
    for (const Tile* tile : controller.Tiles())
        if (tile->HasLayer(Layer::SHADE) &&
            std::ranges::any_of(cannotPlaceEntityIndices, [&](EntityIndex index) { return tile->HasEntity(index); }))
            result.AddError(
                fmt::format("Tile({0},{1})가 shade가 설치될 수 없는 곳에 shade가 있습니다. 확인해주세요.", tile->X(), tile->Y()),
                "No shade can lie there.");
}

void BossPieceOverlapVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    // The boss itself is passed over, and each other entity that prevents its move gets an error
    // of its own, so one tile can be reported several times.
    for (const Tile* tile : controller.Tiles())
        for (const Entity* entity : tile->Entities())
            if (tile->HasEntity(EntityIndex::BOSS_PIECE) && entity->Index() != EntityIndex::BOSS_PIECE && entity->PreventBossMove())
                result.AddError(fmt::format("[Tile({0},{1})] 보스장치와 {2} 장치는 같은 타일에 배치될 수 없습니다.", tile->X(), tile->Y(),
                                            NameOf(entity->Index())),
                                "The boss cannot share a cell with it.");
}

void CreatorVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    for (const Tile* tile : controller.Tiles())
        if (tile->HasCreator() && tile->Entities().size() != 1)
            result.AddError(fmt::format("Creator가 있는 타일에 다른 장치가 있습니다.({0})", *tile),
                            "Something shares a cell with a creator.");
}

void DurableCoverVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    for (const Tile* tile : controller.Tiles())
        if (tile->HasEntity(EntityIndex::DURABLE_COVER) && !CanDurableCoverExistOn(*tile))
            result.AddError(fmt::format("DURABLE_COVER가 겹칠 수 없는 장치와 같은 타일에 배치되어 있습니다. ({0})", *tile),
                            "What lies there cannot be covered.");
}

void InvisibleTileVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    for (const Tile* tile : controller.Tiles())
        for (const Entity* entity : tile->Entities())
            if (!tile->Visible() && !entity->IsCreator() && entity->Index() != EntityIndex::TOP_WALL &&
                entity->Index() != EntityIndex::RIGHT_WALL)
                result.AddError(fmt::format("Insivible 타일에 다른 장치가 있습니다.({0}, {1})", *tile, *entity),
                                "Something lies in a hole.");
}

// ---- what belongs together

void CollectColorLockVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    std::set<int> orders;
    for (const Tile* tile : controller.Tiles())
        if (const auto* lock = tile->GetEntity<CollectColorLock>(); lock && lock->IsRootTile(*tile))
            if (!orders.insert(lock->parameter.Order).second)
                result.AddError(fmt::format("CollectColorLock: 중복되는 Order가 있습니다. ({0})", *tile),
                                "Another one has the same order.");
}

void MysteryPieceVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    const auto* setting = controller.GetGlobalSetting<MysteryGlobalSetting>(GlobalSettingIndex::MYSTERY);
    // An empty list is as bad as no setting, since either way there is nothing to choose from.
    // Without mystery pieces on the board neither matters.
    if (controller.GetEntityCount(EntityIndex::MYSTERY_PIECE) >= 1 && (!setting || setting->parameter.generatableEntities.empty()))
        result.AddError("MysteryPiece는 있으나 MysteryGlobalSetting이 없습니다. Mystery에서 어떤장치도 생성되지 않습니다.",
                        "The mystery pieces have nothing to turn into.");
}

void PermanentPieceSpreaderVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    if (controller.GetEntityCount(EntityIndex::PERMANENT_PIECE_SPREADER) < 1) return;
    const auto* setting = controller.GetGlobalSetting<SpreaderGlobalSetting>(GlobalSettingIndex::PIECE_SPREADER);
    // The return ends the check as well, because the lines below read the setting.
    if (!setting) return result.AddWarning("캔디트리 장치가 있는데, 글로벌세팅이 null임", "The machines have nothing to throw.");
    const EntityIndex spread = setting->parameter.entity->Index();
    // Only the index is compared, so an entity of the same kind with other parameters counts as
    // known.
    if (std::ranges::none_of(controller.Initializer().SpreaderEntities(),
                             [&](const CreatorDetail& detail) { return detail.entity->Index() == spread; }))
        result.AddWarning(
            fmt::format("CustomGameInitializer.SpreaderEntities에 없는 장치가 SpreaderGlobalSetting으로 설정되있음: {0}", NameOf(spread)),
            "The machines cannot throw this.");
}

void PuzzleVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    // Missions that are null or have no entity are passed over, not reported.
    const bool isWanted = std::ranges::any_of(controller.Missions(), [](const Ref<Mission>& mission)
    { return mission && mission->MissionEntity() && mission->MissionEntity()->As<Puzzle>(); });
    const bool isThere = controller.GetEntityCount(EntityIndex::PUZZLE) >= 1;
    // At most one of the two is reported. A goal that is not on the board is an error, while a
    // puzzle that is no goal is only a warning.
    if (isWanted && !isThere) result.AddError("미션에 퍼즐이 있는데 보드에 없음", "The puzzle is a goal, and not on the board.");
    if (isThere && !isWanted) result.AddWarning("보드에 퍼즐이 있는데 미션에 없음", "The puzzle is on the board, and no goal.");
}

void MoveCountVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    if (controller.GetAllowedMove() < 1) result.AddError("The level has no moves.");
}

void ColorVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    const auto* setting = controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    const auto falls = [](NormalPieceColorPriority priority) { return priority != NormalPieceColorPriority::NONE; };
    // One colour with a priority other than NONE is enough. A level without this setting is not
    // reported here.
    if (setting && std::ranges::none_of(setting->parameter.ColorPriorities, falls)) result.AddError("The level lets no colour fall.");
}

void ScoreVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    const std::vector<int>& scores = Ptr(controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE))->parameter.scores;
    // An empty list of scores passes this test, too, and is reported as having no points. The
    // message names the entity of the first mission.
    if (std::ranges::all_of(scores, [](int score) { return score == 0; }))
        result.AddError(fmt::format("스코어가 모두 0임 (미션: {0})", NameOf(Ptr(controller.Missions().at(0)->MissionEntity())->Index())),
                        "The stars have no points.");
    else if (std::ranges::adjacent_find(scores, std::greater_equal()) != scores.end())
        result.AddError("스코어세팅이 증가하지 않음", "Each star needs more points than the one before.");
}

// ---- time bombs

void TimeBombCountVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    if (controller.GetEntityCount(EntityIndex::TIME_BOMB_PIECE) < 1) return;
    const int moves = controller.InitialAllowedMove();
    for (const Tile* tile : controller.Tiles())
    {
        const auto* bomb = tile->GetEntity<TimeBombPiece>();
        // A count equal to the moves is reported as well: with 20 moves a bomb of 19 passes and
        // one of 20 does not.
        if (!bomb || bomb->TimeCount() < moves) continue;
        result.AddWarning(fmt::format("무브수({0})보다 높은 카운트({1})를 가진 타임밤이 있습니다.", moves, bomb->TimeCount()),
                          "A time bomb has longer than the level.");
        // The first such bomb is enough, so the level gets one warning of this kind and not one
        // for each bomb.
        break;
    }
    const auto* setting = controller.GetGlobalSetting<TimeBombGlobalSetting>(GlobalSettingIndex::TIME_BOMB);
    // The bomb made here only serves as a sample to ask about and is not put on the board. It is
    // made only if the creation count has already reached the number of moves.
    if (setting && setting->parameter.creationTimeCount >= moves && LevelVerifyUtility::IsSpawnable(controller, *New<TimeBombPiece>()))
        result.AddWarning(fmt::format("타임밤 생성장치가 있으며, 생성되는 타임밤의 세팅값({0})이 무브수({1})보다 높거나 같습니다.",
                                      setting->parameter.creationTimeCount, moves),
                          "New time bombs have as long as the level, or longer.");
}

// Whether opening a mystery piece can bring a time bomb, by itself or as part of a MultiEntity.
// Without the setting the answer is no.
static bool HasTimeBombInMystery(const IGameController& controller)
{
    const auto isBomb = [](const Ref<Entity>& entity) { return entity->Index() == EntityIndex::TIME_BOMB_PIECE; };
    const auto* setting = controller.GetGlobalSetting<MysteryGlobalSetting>(GlobalSettingIndex::MYSTERY);
    return setting && std::ranges::any_of(setting->parameter.generatableEntities, [&](const MysteryProbability& choice)
    {
        // A choice with a probability below 1 does not count, even if it is a bomb.
        if (choice.probability < 1) return false;
        const auto* several = choice.entity->As<MultiEntity>();
        return isBomb(choice.entity) || (several && std::ranges::any_of(several->parameter.Entities, isBomb));
    });
}

static bool HasTimeBombCreation(const IGameController& controller)
{
    const bool isInMystery = HasTimeBombInMystery(controller);
    // A mystery piece counts only if the settings let it turn into a bomb. This is worked out
    // once, before the tiles are gone through.
    const auto hidesOne = [&](const Entity* entity) { return isInMystery && entity && entity->Index() == EntityIndex::MYSTERY_PIECE; };
    return std::ranges::any_of(controller.Tiles(), [&](const Tile* tile)
    {
        // On a tile without a creator only a mystery piece counts. A time bomb that lies there
        // already is not a new one and does not need the creation setting.
        if (!tile->HasCreator()) return hidesOne(tile->Piece());
        // Only selected entries of the creator count, whether they make a bomb directly or a
        // mystery piece that may hold one.
        return std::ranges::any_of(Ptr(tile->GetEntity<Creator>())->parameter.creatorSelections, [&](const CreatorSelectionParameter& each)
        { return each.selected && (each.createdEntity->Index() == EntityIndex::TIME_BOMB_PIECE || hidesOne(each.createdEntity.Get())); });
    });
}

void TimeBombPieceCreationVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    // The setting is required only where new bombs can appear; other levels may go without it.
    if (!HasTimeBombCreation(controller)) return;
    const auto* setting = controller.GetGlobalSetting<TimeBombGlobalSetting>(GlobalSettingIndex::TIME_BOMB);
    // The count is read only once the setting is known to exist. A count of 1 is the lowest that
    // passes.
    if (!setting) result.AddError("Level HasTimeBomb. But TimeBombGlobalSetting is not EXIST!!!");
    else if (setting->parameter.creationTimeCount < 1) result.AddError("timeBombGlobalSetting.Parameter.creationTimeCount IS ZERO!!!");
}

}
