/*
 * Shows how a level has ended, asks before the player leaves it, and tells the weekend's news.
 * Texts and buttons are set in OnWillEnter from the popup's parameter, and a button then closes
 * the popup, in several of them with a bool that tells whoever has shown it what the player chose.
 * Leaving or restarting the level is up to that caller. The win popup also runs a coroutine that
 * holds its buttons back until the badge has turned.
 */
#include "game/modes/match3d/Match3DPopups.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/levels/LevelLife.h"
#include "game/levels/PlayerInfo.h"
#include "game/modes/match3d/Match3DEventController.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

using Q7NModule::HeartSystem::HeartSystemHelper;

REGISTER(Match3DClearPopup)
REGISTER(Match3DFailPopup)
REGISTER(Match3DQuitPopup)
REGISTER(Match3DInfoPopup)
REGISTER(Match3DFinishPopup)
REGISTER(Match3DEventTutorialPopup)

// ---- a win

void Match3DClearPopup::OnWillEnter()
{
    SimpleSound::Play("sfx_clearpopup");
    title->SetText(Localized("LEVEL_NUMBER", Param() + 1));
    // The parameter counts from 0: if there are 20 levels, the last one is 19, and 19 + 1 makes
    // the button say that it closes.
    nextButtonText->SetText(Localized(Param() + 1 == Match3DEventController::MaxLevelCount ? "Close" : "Next"));
    nextButton->SetActive(false);
    quitButton->SetActive(false);
    AnimBadge().Start();
}

Task<> Match3DClearPopup::AnimBadge()
{
    constexpr float bounce = 0.25f;
    shineRect->SetScale(0);
    stageImage->SetSprite("SweetBadgeGrey");
    co_await Frame.Delay(0.3, WhileInUse());
    SimpleSound::Play("panpare");
    stageImage->SetSprite("SweetBadge");
    GetNode().SetScale(0.96f);
    // Both scalings run together and last 0.25 seconds, so the first voice comes at 0.25 and the
    // second at 0.35.
    co_await Sequence::Make()
        .Append(ScaleTo(GetNode(), 1, bounce).SetEase(EaseKind::OutBack))
        .Join(ScaleTo(*shineRect, 1, bounce))
        .Call([] { SimpleSound::Play("baby_yeah"); })
        .CallAt(bounce + 0.1f, [] { SimpleSound::Play("baby_yeah", false, 0.05f, 1, 1.2f); })
        .SetTarget(*this)
        .Ended();
    // The popup may have been closed while the sequence ran; then there is no sound and no button
    // to bring.
    if (!IsActive()) co_return;
    SimpleSound::Play("star_progress");
    nextButton->SetActive(true);
    quitButton->SetActive(true);
}

// ---- a defeat

auto Match3DFailPopup::Samples() const -> std::vector<Sample>
{
    return {4, Sample(4, [] { LevelLife::Begin(); })};
}

void Match3DFailPopup::OnWillEnter()
{
    SimpleSound::Play("fail");
    title->SetText(Localized("LEVEL_NUMBER", Param() + 1));
}

void Match3DFailPopup::OnClickRetry()
{
    // Without a heart this popup stays open while the purchase is shown, so the player can still
    // retry or quit afterwards.
    if (LevelLife::IsTrial() || HeartSystemHelper::IsAnyHeart()) Close(true);
    else PopupUtility::Show<HeartPurchasePopup>();
}

void Match3DFailPopup::OnClickQuit() { Close(false); }

// ---- leaving

auto Match3DQuitPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { LevelLife::Begin(); }), Sample({}, [] { LevelLife::Begin(true); })};
}

void Match3DQuitPopup::OnClickPlayOn() { Close(false); }

// True means leaving here, whereas in Match3DFailPopup it means another try.
void Match3DQuitPopup::OnClickQuit() { Close(true); }

// ---- the weekend

auto Match3DInfoPopup::Samples() const -> std::vector<Sample>
{
    const auto unlock = [] { PlayerInfo::SetHighestClear(Match3DEventController::Instance().UnlockLevel); };
    return {Sample(Match3DNews::Open, unlock), Sample(Match3DNews::Complete),
            Sample(Match3DNews::Open, [] { PlayerInfo::SetHighestClear(1); })};
}

void Match3DInfoPopup::OnWillEnter()
{
    const Match3DEventController& event = Match3DEventController::Instance();
    const bool isInvitation = Param() == Match3DNews::Open, isLocked = isInvitation && !event.IsUnlocked();
    description->SetText(Localized(isInvitation ? "POPUP_ZOZIR_IRID_START_DESC" : "POPUP_ZOZIR_IRID_COMPLETE_DESC"));
    // The value of Match3DNews is the index, so the images have to lie in its order: Open shows
    // image 0, Complete image 1.
    for (int i = 0; i < int(infoImages.size()); ++i) infoImages[size_t(i)]->SetActive(i == int(Param()));
    // Just one of the three buttons is on: the lock for an invitation that comes too early, the
    // start for one that is open, and the play button for the news that all is won.
    lockButton->SetActive(isLocked, event.UnlockLevel);
    startButton->GetNode().SetActive(isInvitation && !isLocked);
    startButton->SetText(Localized("Play"), Match3DEventController::MinutesOfLives);
    playButton->SetActive(!isInvitation);
}

}
