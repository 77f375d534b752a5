/*
 * Plays the abilities that reach the whole board: two merged rainbows, the cake and the lights
 * thrown at scattered tiles. Each handler locks the screen, starts its effects and has the tiles
 * reported through onTileComplete, either by Spread or as a light lands. The rainbows give the
 * screen back before their explosions are over, while the other two keep it locked until they
 * return.
 */
#include "game/views/effects/WideHandlers.h"

#include "engine/core/Random.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/ui/EffectHandler.h"
#include "game/views/effects/BentFlight.h"
#include "game/views/pieces/GildrakeViewExtension.h"
#include "match3/model/IGameInitializer.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::ScreenLock;

/// The log tells whether the player has to wait just now, for this or for another effect.
static void LogScreenLock(std::string_view when)
{
    LogHelper::SendVerboseLog(
        fmt::format("CustomHitAllAbilityHandler.ScreenUnlockWithDelay {}isLock({})", when, ScreenLock::IsLock() ? "True" : "False"));
}

/// Both rainbows fly to the character, if he collects them.
static void GiveRainbowsToCharacter(PlayGameView& view, const std::vector<Tile*>& targetTiles)
{
    const Ref<IPlayGameController> controller(view.Controller());
    // The template of the rainbow stands in for the pieces on the board; their tiles only give the
    // place where the flight starts.
    const Ref<Entity> rainbow = controller->Initializer().EntityTemplates().at(EntityIndex::RAINBOW_PIECE);
    if (!GildrakeViewExtension::CanShowCharacterBoosterGain(view, *rainbow)) return;
    // Index 0 is skipped and at most two tiles follow: five targets give indexes 1 and 2, two
    // targets give only index 1, and an empty list gives none.
    for (size_t i = 1; i < std::min<size_t>(targetTiles.size(), 3); ++i)
        if (const Ptr<View::TileView> tileView = view.GetTileView(*targetTiles[i]);
            Assertion::Check(bool(tileView), "originTileView2 != null"))
            GildrakeViewExtension::AnimateGainCharacterBooster(controller, rainbow, Ref<Node>(tileView->GetNode())).Start();
}

Task<> CustomHitAllAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                 std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    Tile& destination = OriginOf(targetTiles);
    Clock& clock = view.Controller()->GetClock();
    // The lock is optional so that it can be let go before the coroutine ends.
    std::optional<ScreenLock> lock(std::in_place);
    const Vector3 from = PlaceOf(view, destination), to = PlaceOf(view, *targetTiles.at(1));
    // The effect starts at the destination and slides to the midpoint between the two tiles. If it
    // cannot be created, the clear goes on without it.
    if (const Ptr<EffectHandler> effect = EffectHandler::CreateEffect("RainbowRainbow", from))
        MoveTo(effect->GetNode(), (from + to) / 2, 0.2f);
    SimpleSound::Play("combine_rainbow_rainbow");
    VibrationHelper::VibrateRepeat(8, VibrationHelper::Interval::Long, VibrationHelper::Power::Light);
    co_await clock.Delay(0.9);

    VibrationHelper::VibrateLevel2();
    SimpleSound::Play("RainbowAddRainbow");
    // The flight to the character is an extra, so a failure in it must not stop the explosions.
    Guard([&] { GiveRainbowsToCharacter(view, targetTiles); });
    if (auto* board = dynamic_cast<IBoardShaker*>(&view)) board->ShakeBoardAndUI();
    // The task is kept instead of being awaited here, because the lock has to go after half a
    // second, however long the explosions take.
    const Task<> explosions = Spread(view, destination, std::move(affectedTiles), 0.05f, std::move(onTileComplete));
    LogScreenLock("");
    co_await Frame.Delay(0.5);
    LogScreenLock("finish ");
    lock.reset();
    // The player can act again by now, but the ability counts as handled only when the explosions
    // have ended.
    co_await explosions;
}

Task<> CustomHitAllPieceByCakeAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                            std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    const ScreenLock lock;
    // The token is taken beforehand, so that the check after the explosion does not need the view.
    const Cancellation::Token levelToken = view.Controller()->CancellationToken();
    co_await ReportFailure("CustomHitAllPieceAbilityHandler.HandleAbility",
                           Explode(view, std::move(targetTiles), std::move(affectedTiles), std::move(onTileComplete)),
                           [](const std::exception& failure) { return ShortName(typeid(failure)) + "!"; });
    // The screen stays locked for another half second, unless the level was cancelled meanwhile.
    if (!levelToken.IsCancelled()) co_await Frame.Delay(0.5);
}

/// Nothing falls for a second.
Task<> CustomHitAllPieceByCakeAbilityHandler::Explode(PlayGameView& view, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                                                      TileCallback onTileComplete)
{
    Tile& origin = OriginOf(targetTiles);
    if (auto* board = dynamic_cast<IBoardShaker*>(&view)) board->ShakeBoard(1.2f);
    // The holds end with this coroutine, after the second below or earlier if the wait is broken
    // off.
    std::vector<TileHold> holds;
    for (Tile* tile : affectedTiles) holds.push_back(tile->HoldDrop());
    // Spread is started and not awaited, so the number of tiles does not change how long this
    // takes.
    Spread(view, origin, affectedTiles, 0.04f, std::move(onTileComplete)).Start();
    co_await view.Controller()->GetClock().Delay(1, view.Controller()->CancellationToken());
}

/// It leaves sideways and falls onto the tile.
static Task<> ShowTrailEffect(PlayGameView& view, Tile& tile, AbilityHandler::TileCallback onTileComplete)
{
    // The goal is read before the flight and serves for the landing effect as well.
    const Vector3 goal = view.GetTileView(tile)->GetNode().Position();
    const Ptr<Node> source = CharacterBoosterHelper::GetThrowStartTransform();
    // Without a character to throw from, the light starts from a fixed place.
    const Vector3 start = source ? source->Position() + Vector3(1, 5) * View::PointsPerUnit : Vector3(0, 700);
    // If there is no trail, the tile is hit at once; otherwise the flight of 0.4 seconds comes
    // first.
    if (const Ptr<EffectHandler> trail = EffectHandler::CreateEffect("GlowTrail2", start))
    {
        SimpleSound::Play(fmt::format("master_swoosh{0}", Random::Range(1, 6)));
        co_await FlyBent(trail->GetNode(), goal, 0.4f, EaseKind::OutQuad, EaseKind::InQuad).Ended();
        VibrationHelper::VibrateLevel2();
    }
    if (auto* board = dynamic_cast<IBoardShaker*>(&view)) board->ShakeBoard(0.5f);
    EffectHandler::CreateEffect("FlyAwayMerge2", goal);
    onTileComplete(tile);
}

Task<> CustomHitRandomAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*>, std::vector<Tile*> affectedTiles,
                                                    TileCallback onTileComplete)
{
    const ScreenLock lock;
    LogHelper::SendVerboseLog(fmt::format("CustomHitRandomAbilityHandler.HandleAbility affectedTiles({})", affectedTiles.size()));
    std::vector<Task<>> trails;
    for (Tile* tile : affectedTiles)
    {
        // Each trail gets its own copy of the callback; moving it would leave nothing for the next
        // tile.
        trails.push_back(ShowTrailEffect(view, *tile, onTileComplete));
        // The lights follow each other by 0.08 seconds, and the pause comes after the last one
        // too: 10 tiles take 0.8 seconds of pauses.
        co_await view.Controller()->GetClock().Delay(0.08);
    }
    // The lock has to outlast the last landing, so all trails are awaited together.
    co_await All(std::move(trails));
}

}
