/*
 * Plays the stages of a ten-step blocker, numbered by durability lost. Draw shows the stage to
 * come, OnHit crashes the one just lost, and the last hit and the destruction hold their tasks
 * open for their animations.
 */
#include "game/views/blockers/CustomHitAllPieceView.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

REGISTER(CustomHitAllPieceView)

void CustomHitAllPieceView::Draw(Ptr<Tile>, Layer)
{
    // Untouched, at 10, it is "01"; at 1 it is "10". The clamp keeps 0 from asking for "11".
    animator->SetTrigger(fmt::format("{:02}", std::clamp(LostDurability() + 1, 1, MaxDurability)));
}

Task<> CustomHitAllPieceView::OnHit(PlayGameView&, Tile&, Entity&, HitType)
{
    const int left = Durability();
    if (left >= 1)
    {
        // Read after the hit: 9 left plays "01_crash", 1 left "09_crash", which leaves "10_crash"
        // for the last hit below.
        animator->SetTrigger(fmt::format("{:02}_crash", std::clamp(LostDurability(), 1, MaxDurability)));
        SimpleSound::Play(left >= CoverCrashDurability ? "cake_case" : "cake_candle_fire");
        co_return;
    }
    co_await Frame.Until(std::not_fn(Q7NModule::Core::IsScreenLocked), WhileInUse()); // not amid another effect on the whole board
    ResetRenderers(SortingLayer::Game, "MaskSprite0");
    animator->SetTrigger("10_crash");
    SimpleSound::Play("cake_candle_fire");
    co_await Frame.Delay(1.266, WhileInUse());
}

Task<> CustomHitAllPieceView::OnDestroyEntity(IGameView&, bool)
{
    SimpleSound::Play("cake_explosion");
    VibrationHelper::VibrateRepeat(4, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
    co_await Frame.Delay(0.733, WhileInUse());
}

void CustomHitAllPieceView::OnRibbonCrash() { ShowEffect("CrashCustomHitAll_01"); }
void CustomHitAllPieceView::OnCoverCrash() { ShowEffect("CrashCustomHitAll_02"); }

}
