/*
 * Adds the booster lesson to the shared ready popup, and shows testers the level's theme. The base
 * class asks CanShowTutorial twice, when the popup is filled and when it has entered; the first
 * yes lifts the mask through SetTutorialCanvas, the second starts ShowTutorial. Whether
 * boosterTutorialRoot is active tells ShowTutorial, the skip button and the check before closing
 * if the lesson still runs.
 */
#include "game/flow/level_popups/ReadyPopup.h"

#include "engine/input/SecondTap.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"
#include "game/data/Define.h"
#include "game/data/UserLevelData.h"
#include "game/flow/tutorial/ReadyBoosterTutorial.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "ui_framework/makers/FennixManager.h"

using namespace Custom;

REGISTER(ReadyPopup, {"Cheat", "ShowZoduvTutorial", "Introduce the companion"})

/// Testers open any level from the lobby, and see it in its own colours.
static void ShowTestersTheThemeOf(int levelIndex)
{
    if (::Define::IsTesting() && DynamicThemeHelper::CurrentTheme() != DynamicThemeHelper::Theme::MiniGame)
        LevelDifficultyHelper::Instance().SetThemeByDifficulty(levelIndex);
}

auto ReadyPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(2),
            Sample(7,
                   []
    {
        // Makes level 7 the next one to play, with the lesson not yet seen.
        PlayerInfo::SetHighestClear(6);
        ReadyBoosterTutorial::IsShownReadyBoosterTutorial.Forget();
    }),
            Sample(24, []
    {
        PlayerInfo::SetHighestClear(23);
        // Two fails are the fewest for which SetPlayButton offers a video.
        FailCount::Set(24, 2);
    })};
}

void ReadyPopup::OnWillEnter()
{
    boosterTutorialRoot->SetActive(false);
    PlayerInfo::LastOpenedLevelIndexOnReadyPopup = LevelIndex();
}

Task<> ReadyPopup::UpdatePopup()
{
    // Comes before the base fills the popup, so its parts are set up under the level's own theme.
    Guard([&] { ShowTestersTheThemeOf(LevelIndex()); });
    return ReadyPopupBase::UpdatePopup();
}

void ReadyPopup::OnWillLeave()
{
    ReadyPopupBase::OnWillLeave();
    // In the lobby this takes back what UpdatePopup did and returns to the theme of the next
    // level.
    if (SwitchSceneManager::IsInLobby()) ShowTestersTheThemeOf(LevelEpisodeData::NextLevelIndex());
}

// ---- the lesson

bool ReadyPopup::CanShowTutorial()
{
    if (!ReadyBoosterTutorial::CanShowReadyBoosterTutorial(LevelIndex())) return false;
    if (BoosterHelper::CanShowReadyTutorialNow()) return true;
    ReadyBoosterTutorial::GainReadyBoosterTutorialReward();
    return false;
}

// Kept in a member because the lift must last beyond this call; ShowTutorial ends it by assigning
// an empty one.
void ReadyPopup::SetTutorialCanvas() { aboveTutorial = Lift(*tutorialMaskRoot, SortingLayer::Front, 30000); }

Task<> ReadyPopup::ShowTutorial()
{
    // Given before the wait, so the player has boosters to choose from during the lesson, and does
    // not lose them by skipping it.
    ReadyBoosterTutorial::GainReadyBoosterTutorialReward();
    boosterTutorialRoot->SetActive(true);
    const auto isOver = [this] { return !boosterTutorialRoot->IsActiveSelf() || BoosterHelper::IsAnyReadyBoosterSelectedExceptInfinite(); };
    co_await Frame.Until(isOver, WhileEnabled());
    boosterTutorialRoot->SetActive(false);
    aboveTutorial = {};
    ReadyBoosterTutorial::OnEndReadyBoosterTutorial();
    ForgetSecondTap(*tutorialMaskRoot); // it would put the booster back
}

// Hiding the root is enough: ShowTutorial is waiting for that and does the rest of the clean-up.
void ReadyPopup::OnClickSkipTutorial() { boosterTutorialRoot->SetActive(false); }

bool ReadyPopup::IsShowingAnyTutorial() const
{
    if (boosterTutorialRoot && characterBoosterSelector)
        return boosterTutorialRoot->IsActiveSelf() || characterBoosterSelector->IsTutorialOn();
    return Assertion::Check(false, Format("(ReadyPopup) Null Ref On ReadyPopup!! | Booster Tutorial: {0} | Character Tutorial: {1}",
                                          bool(boosterTutorialRoot), bool(characterBoosterSelector)));
}

void ReadyPopup::ShowZoduvTutorial()
{
    characterBoosterSelector->ShowTutorial(characterBoosterSelector->SelectedBooster());
    Q7NModule::Fennix::FennixManager::CloseFennix();
}
