/*
 * Fills the popups around a challenge level: the offer, the win, the loss and the question before
 * quitting. Offer and win share one row of rewards, taken from ChallengeLevelHelper. On entering,
 * the offer chooses its boosters, rewards and dare; once it is in place, it locks the screen for a
 * moment and, the first time, starts the tutorial.
 */
#include "game/events/challenge/ChallengeLevelPopups.h"

#include "engine/animation/Tween.h"
#include "game/app/ConstantText.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHolder.h"
#include "game/data/SimpleSound.h"
#include "game/events/challenge/ChallengeLevelHelper.h"
#include "game/levels/LevelLife.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(ChallengeLevelReadyPopup)
REGISTER(ChallengeLevelClearPopup)
REGISTER(ChallengeLevelFailPopup)
REGISTER(ChallengeLevelQuitPopup)

/// They pop in one after the other.
static void ShowRewards(RewardDrawerHolder& row)
{
    // The row has to be filled first, as the loop goes over its drawers.
    row.SetDrawers(ChallengeLevelHelper::Rewards(), 1, RewardDrawer::DrawFlag::GlowAndFlare);
    float delay = 0;
    for (const Weak<RewardDrawer>& drawer : row.GetDrawers())
    {
        // Hidden at once, because the tween waits for its delay. Three rewards start at 0, 0.15
        // and 0.3 seconds, and the last is in place at 0.6.
        drawer->GetNode().SetScale(0);
        ScaleTo(drawer->GetNode(), 1, 0.3f).SetEase(EaseKind::OutBack).SetDelay(delay);
        delay += 0.15f;
    }
}

auto ChallengeLevelReadyPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { ChallengeLevelHelper::Manager().SetExhaustCountForce(1); })};
}

void ChallengeLevelReadyPopup::OnWillEnter()
{
    BoosterHelper::ClearReadyBoosters();
    boosterHolder->InitializeBoosters(Custom::PlayerInfo::HighestClearedLevelIndex());
    // Lifts the holder's elements above the popup's own canvas: at order 20 they get 31. Without a
    // canvas their layer is left alone.
    if (const auto own = Canvas()) boosterHolder->SetOverrideElementsLayer(own->GetSortingLayer(), own->SortingOrder() + 11);
    ShowRewards(*rewards);
    // With two levels begun the key is CHALLENGE_DARE_3. If there is no such text, the general
    // dare is used.
    const std::string ownDare = fmt::format("CHALLENGE_DARE_{}", ChallengeLevelHelper::NextLevel());
    dare->SetKey(LocalizationHelper::TryGetString(ownDare) ? ownDare : "CHALLENGE_DARE");
}

void ChallengeLevelReadyPopup::OnDidEnter()
{
    OverlookSecondTap().Start();
    if (ChallengeLevelHelper::HasShownTutorial()) return;
    // Noted before the tutorial starts, so leaving halfway does not bring it back.
    ChallengeLevelHelper::HasShownTutorial = true;
    ShowTutorial().Start();
}

/// Skip lies where the lobby's button was that opens this: a double tap must not cost the challenge.
Task<> ChallengeLevelReadyPopup::OverlookSecondTap()
{
    // The lock lives as long as this coroutine, so it has to be a local that outlasts the wait.
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await Frame.Delay(0.4, WhileInUse());
}

Task<> ChallengeLevelReadyPopup::ShowTutorial()
{
    using enum Const::ConstantTextKey;
    const auto step = [](Const::ConstantTextKey text, Node& shown, const Node& place)
    {
        return UITutorial::Step{.showCurtain = true,
                                .showTapToContinue = true,
                                .showOnMask = &shown,
                                .message = Const::Text::GetLocalizedString(text),
                                .messagePosition = {place.LocalPosition().x, place.LocalPosition().y}};
    };
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>(
        {step(ChallengeLevelTutorial1, *rewardGo, *message1Pos), step(ChallengeLevelTutorial2, *boosterGo, *message2Pos)});
}

void ChallengeLevelClearPopup::OnWillEnter() { ShowRewards(*rewards); }

void ChallengeLevelFailPopup::OnWillEnter() { SimpleSound::Play("fail"); }

void ChallengeLevelQuitPopup::OnWillEnter()
{
    using Custom::LevelLife;
    if (LevelLife::IsTrial()) loss->SetKey(std::string(LevelLife::Shown().words));
    else loss->SetKey(LevelLife::IsAtStake() ? "CHALLENGE_QUIT" : "CHALLENGE_QUIT_KEEPS_LIFE");
}

auto ChallengeLevelQuitPopup::Samples() const -> std::vector<Sample>
{
    // The words depend on LevelLife, so the second sample begins a life first.
    return {Sample(), Sample({}, [] { Custom::LevelLife::Begin(); })};
}

/// The fox that dares the player. His clip calls this when he jumps.
class ChallengeCharacterAnimation final : public Component
{
    DESCRIBE(ChallengeCharacterAnimation, Component, PlaySoundJump)

public:
    void PlaySoundJump()
    {
        SimpleSound::Play("Red_challenge_clear");
        SimpleSound::Play("baby_yeah");
    }
};
REGISTER(ChallengeCharacterAnimation)
