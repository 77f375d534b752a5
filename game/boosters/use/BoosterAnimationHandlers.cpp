/*
 * Plays what is seen when a booster is used on the board. Each handler puts its node on a tile and
 * waits for canUseAbility, which an event of the clip sets at the moment of the hit; the end of
 * its task tells the caller that the hit has come. PlaceAt also remembers the board, so it has to
 * run before ShakeBoard can have any effect. The node goes back to the pool separately, through
 * OnFinishAnimation.
 */
#include "game/boosters/use/BoosterAnimationHandlers.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/board/BoardViewRoles.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;

REGISTER(BoosterAnimationHandler)
REGISTER(HammerAnimationHandler)
REGISTER(HoneyBrushAnimationHandler)
REGISTER(MagicGloveAnimationHandler)
REGISTER(MiniBombAnimationHandler)

void BoosterAnimationHandler::OnFinishAnimation() { Q7NModule::VQPool::Pool::Abandon(GetNode()); }

void BoosterAnimationHandler::PlaceAt(PlayGameView& view, const Tile& tile)
{
    board = &view;
    GetNode().SetPosition(view.GetTileView(tile)->GetNode().Position());
}

void BoosterAnimationHandler::ShakeBoard()
{
    // A board that is gone, or that is no IBoardShaker, is simply not shaken.
    if (auto* shaker = dynamic_cast<IBoardShaker*>(board.IfAlive())) shaker->ShakeBoard(1);
}

void BoosterAnimationHandler::ReportHit(std::string_view event)
{
    // An event that comes while nobody waits is logged, but the signal is set all the same.
    if (!canUseAbility.IsWaited()) Q7NLogger::LogError("({}) canUseAbility is null! HandleBoosterAnimation 에서 할당 받아야 됨", event);
    canUseAbility.Set();
}

// ---- the hammer

Task<> HammerAnimationHandler::HandleBoosterAnimation(PlayGameView& view, Tiles tiles)
{
    // An empty list throws here, before anything is placed.
    PlaceAt(view, *tiles.at(0));
    co_await canUseAbility.Wait();
}

void HammerAnimationHandler::OnUseHammer()
{
    SimpleSound::Play("hammer_use");
    VibrationHelper::VibrateLevel3();
    OnUseAbility();
}

void HammerAnimationHandler::OnUseCrossHammer()
{
    SimpleSound::Play("crosshammer_use");
    OnUseAbility();
}

void HammerAnimationHandler::OnUseAbility()
{
    ShakeBoard();
    ReportHit("OnUseAbility");
}

// ---- the brush and the stick

Task<> HoneyBrushAnimationHandler::HandleBoosterAnimation(PlayGameView& view, Tiles tiles)
{
    if (!Assertion::Check(!tiles.empty(), "(HandleBoosterAnimation) tiles is empty!")) co_return;
    // Steps to the neighbour until there is none. Used on the fourth tile of an unbroken row, a
    // horizontal brush goes back three tiles and starts at the first.
    const Tile* start = tiles[0];
    while (const Tile* before = line == LineDirection::HORIZONTAL ? start->Left() : start->Down()) start = before;
    PlaceAt(view, *start);
    co_await Frame.Next(WhileEnabled());
    if (honeyTrail) honeyTrail->Play();
    co_await canUseAbility.Wait();
}

// Only sound, shaking and vibration: the waiting task is released by CanUseAbility, an event of
// its own.
void HoneyBrushAnimationHandler::OnHitTile()
{
    SimpleSound::Play("hammer_use");
    ShakeBoard();
    DelayedCall(0.2f, [] { SimpleSound::Play("line"); });
    VibrationHelper::VibrateLevel2();
}

// ---- the glove

Task<> MagicGloveAnimationHandler::HandleBoosterAnimation(PlayGameView& view, Tiles tiles)
{
    if (tiles.size() != 2)
    {
        Q7NLogger::LogError("(MagicGloveAnimationHandler.HandleBoosterAnimation) Tile Count is not 2 | Count: {0}", tiles.size());
        co_return;
    }
    // Read before the wait, so that the slide afterwards needs neither the view nor the tiles.
    const Vector3 end = view.GetTileView(*tiles[1])->GetNode().Position();
    PlaceAt(view, *tiles[0]);
    co_await canUseAbility.Wait().OrThrow();
    // Not awaited: the task ends as the slide of 0.3 seconds begins.
    MoveTo(GetNode(), end, 0.3f);
}

void MagicGloveAnimationHandler::OnSwitchEvent()
{
    SimpleSound::Play("switch_use");
    canUseAbility.Set();
}

// ---- the sugar bomb

Task<> MiniBombAnimationHandler::HandleBoosterAnimation(PlayGameView& view, Tiles tiles)
{
    PlaceAt(view, *tiles.at(0));
    // The node is reused through the pool, so its scale is set anew for each use.
    GetNode().SetScale(1);
    co_await canUseAbility.Wait().OrThrow();
    ShakeBoard();
}

void MiniBombAnimationHandler::OnHitTile()
{
    SimpleSound::Play("minibomb_use");
    SimpleSound::Play("block_combo1");
    ReportHit("OnHitTile");
    VibrationHelper::VibrateRepeat(4, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
}
