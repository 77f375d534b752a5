/*
 * Gives testers three tools for a running board: one puts a special piece on it, one marks the
 * tiles that a flyer would choose, one times that choice. The last two ask a strategy, with a
 * flyer made for the question alone. CreateBoosterCheat is the one that changes a tile itself; the
 * others answer with marks or a message.
 */
#include "tools/makers/BoardTricks.h"

#include "engine/core/Calendar.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/board/TargetEntityFlyawayStrategy.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/MessageBoxAnim.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/IGameInitializer.h"
#include "match3/view/PlayGameView.h"

#include <boost/core/demangle.hpp>

namespace Custom
{

static bool HasBooster(const Tile& tile)
{
    return std::ranges::any_of(BoardTricks::Boosters, [&](EntityIndex booster) { return tile.HasEntity(booster); });
}

static bool IsBesideLonelyBooster(const Tile& tile)
{
    // A neighbour counts if it has a booster and none of its own neighbours has one. Once a second
    // piece stands beside it, the two are no longer lonely and draw no third one.
    return std::ranges::any_of(tile.AdjacentTiles(), [](const Tile* neighbour)
    {
        return HasBooster(*neighbour) &&
               std::ranges::none_of(neighbour->AdjacentTiles(), [](const Tile* next) { return HasBooster(*next); });
    });
}

void BoardTricks::CreateBoosterCheat(PlayGameController& controller, EntityIndex booster)
{
    std::vector<Tile*> places, best;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(places),
                         [](const Tile* tile) { return tile->Visible() && tile->HasEntity(EntityIndex::NORMAL_PIECE); });
    std::ranges::copy_if(places, std::back_inserter(best), [](const Tile* tile) { return IsBesideLonelyBooster(*tile); });
    // The tiles in best are also in places, so best goes first whenever it has some. Null means
    // that no visible tile holds a normal piece.
    Tile* const place = Q7NModule::Utility::PickRandomOrDefault(best.empty() ? places : best);
    if (!place)
    {
        MessageBoxAnim::ShowText("자리가 엄써요\nThere is no room for it", 1000, 1);
        return;
    }
    // A line piece is made here and is always vertical. The others are clones, so that the
    // template stays as it is; a booster without a template makes at() throw.
    place->SetEntity(booster == EntityIndex::LINE_PIECE ? Ref<Entity>(New<CustomLinePiece>(LineDirection::VERTICAL))
                                                        : controller.Initializer().EntityTemplates().at(booster)->Clone());
    // Only a board still waiting in READY is sent on to PLAY; in any other state the piece is
    // placed and the state left alone.
    if (controller.GetCurrentStateIndex() == GameStateIndex::READY) controller.PushState(GameStateIndex::PLAY);
}

static Ref<Ability> LandingWith(BoardTricks::Load load)
{
    using Load = BoardTricks::Load;
    switch (load)
    {
    case Load::Row: return New<RemoveLineWithSpreadAbility>(LineDirection::HORIZONTAL, ColorIndex::NO_COLOR, true);
    case Load::Column: return New<RemoveLineWithSpreadAbility>(LineDirection::VERTICAL, ColorIndex::NO_COLOR, true);
    case Load::Bomb: return New<RemoveRhombusBombWithSpreadAbility>(ColorIndex::NO_COLOR, 2, false, true);
    case Load::None: break;
    }
    return nullptr;
}

void BoardTricks::ShowTop5Targets(PlayGameController& controller, Load load)
{
    const auto view = dynamic_cast<View::PlayGameView*>(controller.View().Get());
    if (!view) return;
    IFlyAwayPieceAttackStrategy& strategy = controller.Initializer().FlyAwayPieceAttackStrategy();
    // Targets remembered from an earlier question could otherwise be shown for a board that has
    // changed since.
    if (auto* cache = dynamic_cast<IFlyawayTargetCache*>(&strategy)) cache->ClearCache();
    const auto flyer = New<DynamicFlyAwayAbility>(1, nullptr, LandingWith(load));
    flyer->MergeSpread(GildrakeCustomExtension::HasSpreadMission(controller));
    for (const Tile* tile : strategy.GetTargetTilesOrderByPriority(controller, 5, {}, flyer.Get()))
        if (const Ptr<View::TileView> target = view->GetTileView(*tile))
            EffectHandler::CreateEffect("HighlightTileOnDebug", Ptr<Node>(target->GetNode()));
}

void BoardTricks::TestFlyawayStrategy(PlayGameController& controller, IDynamicFlyawayAttackStrategy& strategy)
{
    constexpr int rounds = 1000;
    const auto flyer = New<DynamicFlyAwayAbility>(1, nullptr, nullptr);
    const double begun = Monotonic::Seconds();
    for (int i = 0; i < rounds; ++i)
    {
        // The answer is thrown away, since only the time counts. front() needs at least one
        // playing tile.
        strategy.GetDynamicFlyAwayData(controller, 5, {}, flyer.Get(), controller.PlayingTiles().front());
    }
    // A tick is 100 ns: 0.0002 s a round gives 2000.0 ticks and 0.2ms.
    constexpr double ticksASecond = 1e7;
    const double seconds = (Monotonic::Seconds() - begun) / rounds;
    const std::string result =
        fmt::format("{} 1000 Time :: Average Tick: {:.1f}", boost::core::demangle(typeid(strategy).name()), seconds * ticksASecond);
    MessageBoxAnim::ShowText(fmt::format("{} ({:.1f}ms)", result, seconds * 1000), 1000, 1);
    Q7NLogger::Log(result);
}

}
