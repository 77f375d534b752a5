/*
 * Times the ribbons: a sound half a second after one starts to enter, then, once it is in, a wait
 * of 0.7 seconds before it closes itself with an empty result. The derived ribbons run this shared
 * step first and then fill their own content from their parameter.
 */
#include "game/flow/level_popups/RibbonPopups.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "match3/play/PlayGameController.h"

using namespace Custom;

REGISTER(RibbonPopup)
REGISTER(OutOfMoveRibbonPopup)
REGISTER(ReadyRibbonPopup)

void RibbonPopup::OnWillEnter()
{
    DelayedCall(0.5f, [] { SimpleSound::Play("popup_in"); });
}

Task<> RibbonPopup::CloseWithDelay()
{
    co_await Frame.Delay(0.7, WhileInUse());
    co_await CloseWith({});
}

void RibbonPopup::OnDidLeave() { SimpleSound::Play("popup_out"); }

// ---- out of moves

std::string OutOfMoveRibbonPopup::TextOf(GameEndReason reason)
{
    return reason == GameEndReason::TIME_BOMB ? Localized("The alarm went off!") : Localized("Out of Moves!");
}

void OutOfMoveRibbonPopup::OnWillEnter()
{
    RibbonPopup::OnWillEnter();
    reasonText->SetText(TextOf(Param()));
}

// ---- the missions

void ReadyRibbonPopup::OnWillEnter()
{
    RibbonPopup::OnWillEnter();
    Assertion::Check(bool(Param()), "ReadyRibbonPopup :: OnWillEnter :: controller param is null");
    missionsHolder->UpdateMissions(Param().IfAlive());
}

void ReadyRibbonPopup::OnDidLeave()
{
    RibbonPopup::OnDidLeave();
    // The missions are cleared only once the ribbon has left, so that they stay in sight while it
    // moves out.
    missionsHolder->Clear();
}
