/*
 * Checks a level before it is used and reports errors and warnings in the result. Most checks walk
 * over the tiles and only read the board; the one for parcels also corrects it, and so runs only
 * with an editor's controller. The mission check first looks for something on the board that can
 * make the goal, and counts what is there only if it finds none.
 */
#include "game/rules/verification/CustomVerifiers.h"

#include "game/levels/CurrentGameData.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/overlays/CustomCollectColorLock.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/rules/treasures/CustomClimbingTreasurePiece.h"
#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/matching/Creator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IEditGameController.h"
#include "match3/play/IGameView.h"

namespace Custom
{

void CheckEmptyUnderCreatorVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    // The cell below must exist, be invisible and still let pieces through. A creator on the
    // bottom edge has no tile below and gets no warning.
    for (const Tile* tile : controller.Tiles())
        if (const Tile* below = tile->Down(); tile->HasCreator() && below && !below->Visible() && below->CanPassThroughPiece())
            result.AddWarning(
                fmt::format(
                    "크리에이터({0},{1})({2}) 아래에 Empty 타일이 있습니다. 크리에이터를 아래로 옮겨던가 크리에이터 아래를 채워주세요.",
                    tile->X(), tile->Y(), tile->Index()),
                "An empty cell lies below a creator.");
}

void ShownBoardVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    if (CurrentGameData::Kind().mode == LevelPlayMode::MiniGame) return;
    const auto* camera = controller.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    // A missing camera setting counts as 0 parts and passes. With more than one part the size is
    // not checked at all, as the error ends the method.
    if (const size_t parts = camera ? camera->parameter.cameraDetails.size() : 0; parts > 1)
        return result.AddError(fmt::format("The board has {} parts. Only the first mini game goes from part to part.", parts));

    // Takes the coordinate as a pointer to a Tile getter, so that columns and rows share one rule.
    const auto check = [&](int (Tile::*place)() const, int room, const char* what)
    {
        std::set<int> places;
        for (const Tile* tile : controller.Tiles())
            if (tile->CanShow(DrawMode::GAME)) places.insert((tile->*place)());
        // The span counts, not the number of places in use: shown columns 1 and 10 alone give 10 -
        // 1 + 1 = 10, one more than the 9 there is room for. A board that shows nothing gives 0,
        // and the check keeps begin and rbegin from being read on an empty set.
        const int count = places.empty() ? 0 : *places.rbegin() - *places.begin() + 1;
        if (count > room) result.AddError(fmt::format("The board has {} {}, and its page shows {}.", count, what, room));
    };
    check(&Tile::X, 9, "columns");
    check(&Tile::Y, 10, "rows");
}

void DurabilityVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    using enum EntityIndex;
    // They show any number, or how full they are.
    constexpr std::array counters{COLLECT_COLOR_LOCK, COLLECT_ENTITY_LOCK, PERMANENT_RECHARGEABLE_BLOCKER_PIECE, FILL_COLOR_PIECE};
    // The highest durability among the placement forms is the limit. Looks are kept apart, since
    // two looks of one kind may go up to different numbers.
    std::map<std::pair<EntityIndex, int>, int> most; // by kind and look
    for (const Ref<Entity>& form : controller.Initializer().ForPlacementEntities())
    {
        const auto* durable = form->As<IDurability>();
        if (!durable || std::ranges::count(counters, form->Index())) continue;
        // A new key starts at 0, so the first form seen sets the limit and later ones can only
        // raise it.
        int& known = most[{form->Index(), form->DisplayType()}];
        known = std::max(known, durable->Durability());
    }
    for (const Tile* tile : controller.Tiles())
        for (const Entity* entity : tile->Entities())
        {
            const auto* durable = entity->As<IDurability>();
            const auto kind = most.find({entity->Index(), entity->DisplayType()});
            // Counters and kinds without a placement form have no entry in the map, so they are
            // passed over here.
            if (!durable || kind == most.end()) continue;
            const int durability = durable->Durability(), least = entity->Index() == TURN_ON_PIECE ? 0 : 1; // a switch may be on already
            // With a highest form of 3, the values 1 to 3 pass, and 0 or 4 is an error; for the
            // switch 0 passes too.
            if (durability >= least && durability <= kind->second) continue;
            result.AddError(fmt::format("Column {}, row {}: the durability goes from {} to {}, and is {}.", tile->X(), tile->Y(), least,
                                        kind->second, durability));
            // Later entities of this kind and look find no limit and are skipped. This has to come
            // after the message, which still reads the limit through the iterator.
            most.erase(kind); // once is enough
        }
}

void CustomColorCollectLockVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    // Only the root tile of a lock counts, or a lock over several tiles would clash with itself.
    // Each repeat gives a warning: three locks of order 2 give two.
    std::set<int> orders;
    for (const Tile* tile : controller.Tiles())
        for (const Entity* entity : tile->Entities())
            if (const auto* lock = entity->As<CustomCollectColorLock>(); lock && lock->IsRootTile(*tile))
                if (!orders.insert(lock->parameter.Order).second)
                    result.AddWarning("컬렉터에 우선순위 설정이 겹칩니다. 우선 순위를 다르게 설정해주세요.",
                                      "Two color-locks have the same order.");
}

// ---- missions

CustomDestroyEntityMissionVerify::CustomDestroyEntityMissionVerify()
{
    using Sweet = CustomMovableBlockerPiece;
    using Box = CustomDestroyWithMovableBlockerPiece;
    using Machine = CustomPermanentPieceSpreader;
    // Pairs of a mission goal and what lets it out. Both are compared by CompareTo, so the
    // arguments given here decide which goals and spawners match.
    SpawnableEntities = {
        {New<CustomDurableCover>(CustomDurableCover::Type::Fixed, 1), New<Machine>(Machine::TYPE::DurableCover)},
        {New<CustomNormalShade>(1, CustomNormalShade::Type::Special), New<Box>(1, 1, Box::SpreadType::SpecialShade)},
        {New<TreasurePiece>(), New<CustomDestroyWithSpreadTreasurePiece>(1)},
        {New<Sweet>(2, Sweet::TYPE::Candy), New<Machine>(Machine::TYPE::Candy)},
        {New<Sweet>(1, Sweet::TYPE::Chocolate), New<Box>(2, 1, Box::SpreadType::Chocolate)},
        {New<Sweet>(1, Sweet::TYPE::Donut), New<Box>(1, 1, Box::SpreadType::Donut)},
        {New<Box>(2, 1, Box::SpreadType::NormalShade), New<Box>(4, 2, Box::SpreadType::NormalShadeSpreader)},
        {New<Sweet>(1, Sweet::TYPE::Cookie), New<CustomClimbingTreasurePiece>(1, 2)},
        {New<CustomNormalPiece>(CustomColorIndex::ORANGE), New<CustomPermanentNormalPieceSpreader>()},
    };
}

void CustomDestroyEntityMissionVerify::VerifyMission(LevelVerifyResult& result, const IGameController& controller,
                                                     const DestroyEntityMission& mission)
{
    const Entity& goal = *Ptr(mission.MissionEntity());
    // The first matching pair is taken, so a second spawner for the same goal in a later row would
    // not be found.
    const auto source = std::ranges::find_if(SpawnableEntities, [&](const Source& each) { return each.goal->CompareTo(&goal) == 0; });
    // Reads source only when called, and the next line calls it only after ruling out the end
    // iterator.
    const auto holdsSpawner = [&](const Tile* tile) { return tile->HasEntityByCompareTo(*source->spawner); };
    // With a spawner on the board the mission passes without a count, however many it asks for.
    if (source != SpawnableEntities.end() && std::ranges::any_of(controller.Tiles(), holdsSpawner)) return;

    // Other goals, and boards without such a box, get the base class's check.
    if (goal.Index() != EntityIndex::MOVABLE_BLOCKER_PIECE || controller.GetEntityCount(EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE) < 1)
        return DestroyEntityMissionVerify::VerifyMission(result, controller, mission);
    // What the boxes hold is added to what already lies there: 5 on the board and two boxes of 3
    // make 11. A box counts at its root tile only, or a large one would be added once for each
    // tile it covers.
    int count = controller.GetEntityCountOfMission(goal);
    for (const Tile* tile : controller.Tiles())
        if (const auto* box = tile->GetEntity<CustomDestroyWithMovableBlockerPiece>(); box && box->IsRootTile(*tile))
            count += box->GetSpreadCount();
    VerifyCount(result, controller, mission, count);
}

// ---- parcels

static bool AnyCreatorMakes(const IGameController& controller, const Tile& lockTile, const Entity& target)
{
    // Only selected entries of a creator count. The lock's own tile is passed along, as the match
    // is judged from there.
    return std::ranges::any_of(controller.Tiles(), [&](const Tile* tile)
    {
        const auto* creator = tile->GetEntity<Creator>();
        return creator && std::ranges::any_of(creator->parameter.creatorSelections, [&](const CreatorSelectionParameter& selection)
        { return selection.selected && selection.createdEntity->IsValidMission(&lockTile, target); });
    });
}

void CustomEntityCollectorVerify::Check(IGameController& controller, LevelVerifyResult& result)
{
    const auto* editor = dynamic_cast<IEditGameController*>(&controller);
    // The check may change a lock, which is allowed on the editor's board alone.
    if (!editor) return;
    for (Tile* tile : controller.Tiles())
    {
        auto* lock = tile->GetEntity<CustomCollectEntityLock>();
        // If a creator can make the target, the number there now is no limit, so the lock may ask
        // for any number.
        if (!lock || !lock->IsRootTile(*tile) || AnyCreatorMakes(controller, *tile, *Ptr(lock->TargetEntity()))) continue;
        const int asked = lock->Durability(), there = lock->GetCollectTargetCount(controller);
        // Asking for too few is only a warning, and the lock stays as it is: 6 asked with 9 there
        // leaves 6.
        if (asked < there)
            result.AddWarning(fmt::format("투명케이스 목표 개수({0})가 수집 대상 장치 수({1})보다 적습니다. ({2},{3})", asked, there,
                                          tile->X(), tile->Y()),
                              fmt::format("A parcel asks for {}, and {} are there.", asked, there));
        if (asked <= there) continue;
        result.AddError(fmt::format("투명케이스 목표 개수({0})가 수집 대상 장치 수({1})보다 많습니다. {2}개로 조정됩니다. ({3},{4})", asked,
                                    there, there, tile->X(), tile->Y()),
                        fmt::format("A parcel asked for {}, and {} are there: now it asks for these.", asked, there));
        // Asking for 8 with 5 there reports an error and sets the lock to 5. The message has both
        // numbers already, since they were read before the change.
        lock->SetDurability(there);
        if (const Ptr<IEditGameView> view = editor->View()) view->OnUpdateEntity(*tile, *lock);
    }
}

}
