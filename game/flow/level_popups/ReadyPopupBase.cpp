/*
 * Fills the popup before a level out of sight, shows it, and then starts either the lesson or the
 * bundle offer with banners and badge. OnWillEnterAsync does the filling through UpdatePopup,
 * which derived popups may extend, and OnDidEnter starts what follows. The chosen companion
 * decides whether the play buttons are live or grey, and a press on a grey one comes back here to
 * be explained. While enabled, the popup also redraws its banners after shop events.
 */
#include "game/flow/level_popups/ReadyPopupBase.h"

#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHolder.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/widgets/LevelGoals.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelLife.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/ToastMessageAnim.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(ReadyPopupBase)

// ---- filling it

Task<> ReadyPopupBase::OnWillEnterAsync()
{
    // Stays off until all is in place, so a half-filled popup is never seen.
    Canvas()->SetEnabled(false);
    {
        // The block ends the lock before the popup is shown.
        const Q7NModule::Core::ScreenLock lock({false, "Loading..."});
        co_await UpdatePopup();
    }
    // UpdatePopup waits for frames, in which the popup can be closed; going on would bring blocker
    // and sound for a popup that has gone.
    if (!IsActive()) co_return; // closed meanwhile
    isFilled = true;
    SetBlocker();
    SimpleSound::Play("popup");
    Canvas()->SetEnabled(true);
    Guard([&]
    {
        // Only prepares the layer; OnDidEnter asks again and starts the lesson.
        if (CanShowTutorial()) SetTutorialCanvas();
    });
}

std::string ReadyPopupBase::TitleText() const { return TitleHolder::TitleOf(LevelKind::Of(Kind()).ShownNumber(LevelIndex())); }

Task<> ReadyPopupBase::UpdatePopup()
{
    titleHolder->SetTitle(TitleText());
    Guard([&] { SetBoosterInitialize(); });
    Guard([&] { ShowGoals(); });
    // InitPlayButtons makes the buttons live, so it has to run before the selector can report a
    // companion that turns them grey. The other way round it would undo that.
    Guard([&] { SetPlayButton(); });
    co_await Frame.Next(WhileEnabled());
    characterBoosterSelector->Initialize(LevelIndex(), Kind(), [this] { OnSelectCharacter(); });
    co_await Frame.Next(WhileEnabled());
}

bool ReadyPopupBase::DrawsEyeToBoosters() const
{
    return FailCount::Get(LevelKind::Of(Kind()).RecordOf(LevelIndex())) >= 1 &&
           BoosterHelper::IsBoosterUnlocked(BoosterType::LINE, PlayerInfo::HighestClearedLevelIndex());
}

void ReadyPopupBase::SetBoosterInitialize()
{
    // Choices made for an earlier level must not carry over into this one.
    BoosterHelper::ClearReadyBoosters();
    const LevelKind kind = LevelKind::Of(Kind());
    boosterHolder->InitializeBoosters(kind.BoosterLevel ? kind.BoosterLevel(LevelIndex()) : LevelIndex());
    boosterHolder->ActivateAroundParticle(DrawsEyeToBoosters());
    if (const auto own = Canvas()) boosterHolder->SetOverrideElementsLayer(own->GetSortingLayer(), own->SortingOrder() + 11);
}

/// Who has no boosters yet sees what the level asks for instead of three locks.
void ReadyPopupBase::ShowGoals()
{
    if (LevelLife::IsTrial()) return; // no file may have it yet
    const LevelKind kind = LevelKind::Of(Kind());
    // A level opened ahead of the player's progress counts as if those before it were cleared:
    // level 24 with 6 cleared is judged by 23. Kinds that are not of the map count as having
    // boosters.
    const bool hasBoosters = !kind.isOfTheMap || BoosterHelper::IsBoosterUnlocked(
                                                     BoosterType::LINE, std::max(LevelIndex() - 1, PlayerInfo::HighestClearedLevelIndex()));
    const Ref<PlayPageParam> level = PlayPageParam::Of(Kind(), LevelIndex());
    if (!level) return;
    // Only one of the two views is filled: goals stands beside the boosters, goalsAlone takes
    // their place.
    const Ptr<LevelGoals> shown = hasBoosters ? goals : goalsAlone;
    shown->Show(*level);
    shown->GetNode().SetActive(true);
    boosterHolder->GetNode().SetActive(hasBoosters);
}

void ReadyPopupBase::SetPlayButton()
{
    // All four conditions must hold. The time has to be more than 30 minutes, so exactly 30 is
    // still too early.
    const bool offersVideo = LevelKind::Of(Kind()).isOfTheMap && RewardAdHelper::IsPossibleToShowVideo() &&
                             FailCount::Get(LevelIndex()) >= 2 &&
                             PlayerPrefsHelper::Now() - PlayButtonsHolder::LastShownVideoTime() > TimeSpan::FromMinutes(30);
    const auto onGreyClick = [this] { OnClickPlayWithInvalidCharacter(); };
    playButtonsHolder->InitPlayButtons(LevelIndex(), Kind(), onGreyClick, offersVideo);
}

// ---- the companion

void ReadyPopupBase::OnSelectCharacter()
{
    using Characters = CharacterBoosterHelper;
    const CharacterIndex chosen = Characters::SelectedBoosterIndex();
    const int level = characterBoosterSelector->CheckLevel();
    // Up to the first unlock level the choice does not matter; beyond it the companion must be
    // both unlocked and playable.
    playButtonsHolder->SetButtonActivation(level <= Characters::InitialUnlockLevel() ||
                                           (Characters::IsUnlock(chosen, level) && Characters::IsPlayable(chosen, level)));
}

void ReadyPopupBase::OnClickPlayWithInvalidCharacter()
{
    // Further presses are dropped while a message is still up, so messages do not pile up.
    if (toastMessage && toastMessage->GetNode().IsActive()) return;
    const auto say = [this](std::string text, float seconds)
    { toastMessage = ToastMessageAnim::ShowOnPopup(std::move(text), toastMessageRoot, ToastMessageAnim::TextColor::Purple, seconds); };

    const CharacterIndex chosen = CharacterBoosterHelper::SelectedBoosterIndex();
    // Being locked is told before any other reason. An unlock level of 9 is shown as 10.
    if (!CharacterBoosterHelper::IsUnlock(chosen, characterBoosterSelector->CheckLevel()))
        say(Localized("Your friend waits on level {0}", CharacterBoosterHelper::GetUnlockLevel(chosen) + 1), 1);
    else say(CharacterBoosterSelector::WhyUnavailable(chosen), 2);
}

// ---- on screen

void ReadyPopupBase::OnDidEnter()
{
    // Lesson and offer exclude each other here, so nothing slides in over the lesson.
    if (CanShowTutorial()) ShowTutorial().Start();
    else ShowBundleAsync().Start();
}

Task<> ReadyPopupBase::ShowBundleAsync()
{
    // Not waited for, so banners that are already due can come in while the bundle offer runs. If
    // that returns true, the line below draws them again.
    AppearBannersIfCan().Start();
    if (co_await BundleHelper::TryShowOnEnterReadyPopup() && IsActive()) co_await AppearBannersIfCan();
    // The offer may take long enough for the popup to be closed, and then no badge should be hung.
    if (!IsActive()) co_return;
    badge.HangIn(GetNode());
    co_await badge.Appear(false);
}

Task<> ReadyPopupBase::AppearBannersIfCan()
{
    // Read before Redraw, since only the step from hidden to shown gets the slide; a strip that
    // was already up is just redrawn.
    const bool wasShown = bundleBanners && bundleBanners->IsActive();
    const bool isShown = bundleBanners && bundleBanners->Redraw() > 0;
    // Moves the background to 80 to make room for banners, and back to 20 when the last one has
    // gone.
    if (popupBgRect) MoveAnchoredTo(*popupBgRect, Axis::Y, isShown ? 80 : 20, 0.45f);
    if (!isShown || wasShown) co_return;
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await bundleBanners->SlideIn();
}

void ReadyPopupBase::OnEnabled()
{
    // A purchase can change which banners are left.
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&) { AppearBannersIfCan().Start(); });
}

// Takes out the entry made under the same key in OnEnabled, so the shop does not call into a
// disabled popup.
void ReadyPopupBase::OnDisabled() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

// ---- leaving

bool ReadyPopupBase::HandleClickOutside() const { return SwitchSceneManager::IsInLobby(); }

void ReadyPopupBase::OnClickClose()
{
    // Ignored during a lesson. Otherwise it closes by way of the holder, which gives no advice
    // when the answer is false.
    if (!IsShowingAnyTutorial()) playButtonsHolder->QuitPopup(false).Start();
}

void ReadyPopupBase::OnDidLeave()
{
    // Clears both, since ShowGoals may have filled either.
    for (const Weak<LevelGoals>& each : {goals, goalsAlone}) each->Clear();
}

void ReadyPopupBase::OnWillLeave()
{
    // Only a message that hangs under this popup is given up; one placed elsewhere is left alone.
    if (toastMessage && toastMessage->GetNode().IsBelow(GetNode())) toastMessage->Abandon();
    characterBoosterSelector->Reset();
}
