/*
 * Runs the popup after a win, from the cheer to the way on. On entering it reads the level, fills
 * in the texts, hides the buttons and starts a task that lands the star, hangs the badge and runs
 * the celebrations; the buttons return only at its end. ShowClearPopup waits for the player's
 * answer, lets a bundle offer follow and turns the answer into a WayOn.
 */
#include "game/flow/level_popups/ClearPopup.h"

#include "game/data/SimpleSound.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/widgets/CoinShower.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/GainAnimateHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(ClearPopup)

static constexpr int lastLevelWithoutLobby = 3; // the next one follows at once

Task<WayOn> ClearPopup::ShowClearPopup(GameEndResult result, Cancellation::Token whileInLevel)
{
    const int levelIndex = result.playPageParam->oneBasedLevelIndex;
    const bool wantsNext = co_await PopupUtility::ShowAsync<ClearPopup>(result);
    // The level may have been left while the popup was open; then neither an offer nor a next
    // level may follow.
    whileInLevel.ThrowIfCancelled();
    if (co_await BundleHelper::TryShowOnLeaveClearPopup()) co_await PopupUtility::WaitForPopupsToCloseAsync();
    WayOn way{.news = {.previousLevelIndex = levelIndex, .goToNextLevel = wantsNext}};
    // With the limit at 3, a yes after level 3 fills way.level with level 4. After level 4 it
    // stays empty, and only the news carries the player's wish.
    if (!wantsNext || levelIndex > lastLevelWithoutLobby) co_return way;
    way.level = PlayPageParam::OfLevel(levelIndex + 1);
    // The cached bonus coins are dropped only when a next level really follows; on the other ways
    // they stay in the cache.
    if (way.level) GainAnimateHelper::ClearCachedRewardInfos(GainWhere::BonusCoin);
    co_return way;
}

auto ClearPopup::Samples() const -> std::vector<Sample>
{
    const auto won = [](int level, int movesLeft, int streak = 0)
    {
        return Sample(GameEndResult{.playPageParam = PlayPageParam::OfLevel(level), .remainMove = movesLeft, .bonusCoin = 48},
                      [streak] { PlayerInfo::WinStreakWithoutContinue = streak; });
    };
    return {won(12, 7), won(30, 7), won(12, 0), won(12, 7, 10)};
}

void ClearPopup::OnWillEnter()
{
    SimpleSound::Play("sfx_clearpopup");
    if (!Assertion::Check(bool(Param().playPageParam), "ClearPopup :: OnWillEnter :: GameEndResult param is null")) return;
    // Must come before the calls below: the cheer, the title and the banner all depend on the
    // level.
    levelIndex = Param().playPageParam->oneBasedLevelIndex;
    Guard([&] { ShowCheer(); });
    // Hidden before the task starts, since the task is what shows them again.
    UpdateButtonVisibility(false);
    Guard([&] { UpdatePopupInfo(); });
    UpdatePopupInfoAfterEnterAnimation().Start();
    Guard([&] { UpdateBanner(); });
}

/// An ordinary win gets one of a few words, by its level; a great one its own, with a figure and fireworks.
void ClearPopup::ShowCheer()
{
    static constexpr const char* ordinary[] = {"CLEAR_TITLE", "CLEAR_TITLE_1", "CLEAR_TITLE_2", "CLEAR_TITLE_3"};
    static constexpr const char* great[] = {"CLEAR_TITLE_HARD", "CLEAR_TITLE_NARROW", "CLEAR_TITLE_STREAK"};
    const WinCheer cheer = CheerFor(Param());
    // The great cheers count from 1, in the order of both great and greatWins, so the enum, the
    // table and the figures in the scene must stay in step. For Short the result is never used as
    // an index.
    const size_t which = size_t(cheer) - 1;
    fireworks->SetActive(cheer != WinCheer::Short);
    for (size_t i = 0; i < greatWins.size(); ++i) greatWins[i]->SetActive(cheer != WinCheer::Short && i == which);
    // The remainder picks the word, so a level gets the same one each time: 12 % 4 is 0 for
    // CLEAR_TITLE, 30 % 4 is 2 for CLEAR_TITLE_2.
    if (cheer == WinCheer::Short) ribbonText->SetKey(ordinary[levelIndex % std::size(ordinary)]);
    else ribbonText->SetText(Localized(great[which], WinsInARow()));
}

void ClearPopup::UpdatePopupInfo()
{
    titleHolder->UpdateLevelTitle(levelIndex);
    nextButtonText->SetKey(levelIndex == LevelEpisodeData::ThemeInfo().MaxLevel ? "Close" : "Next");
    coins->GetNode().SetActive(Param().bonusCoin > 0);
}

Task<> ClearPopup::UpdatePopupInfoAfterEnterAnimation()
{
    const Cancellation::Token inUse = WhileInUse();
    {
        // Optional, so that input is locked only if a celebration is due. The block ends the lock
        // after the badge has appeared and before the celebrations run, which may need touches.
        std::optional<Q7NModule::Core::ScreenMultiLock> lock;
        if (HasCelebration.FirstAnswer()) lock.emplace();
        co_await UpdateStars();
        inUse.ThrowIfCancelled();
        Guard([&] { badge.HangIn(GetNode()); });
        co_await badge.Appear();
    }
    co_await Celebrations.RunAsync(inUse);
    // If the popup went out of use during the celebrations, its buttons must not be switched on
    // any more.
    inUse.ThrowIfCancelled();
    UpdateButtonVisibility(true);
}

Task<> ClearPopup::UpdateStars()
{
    starRect->SetScale(0);
    starRect->SetAngle(100);
    shineRect->SetScale(0);
    co_await Frame.Delay(0.3, WhileInUse());

    starRect->SetScale(3);
    SimpleSound::Play("panpare");
    // Two steps of 0.25 seconds: the star shrinks from 3 to 0.9 while it turns upright, then star,
    // panel and shine settle at 1. OnStarLanded runs between them, about 0.55 seconds after the
    // start with the delay above.
    co_await Sequence::Make()
        .Append(ScaleTo(*starRect, 0.9f, 0.25f).SetEase(EaseKind::OutQuad))
        .Join(RotateTo(*starRect, 0, 0.25f).SetEase(EaseKind::OutQuad))
        .Call([this] { OnStarLanded(); })
        .Append(ScaleTo(*panel, 1, 0.25f).SetEase(EaseKind::OutBack))
        .Join(ScaleTo(*shineRect, 1, 0.25f))
        .Join(ScaleTo(*starRect, 1, 0.25f).SetEase(EaseKind::OutBack))
        .Call([] { SimpleSound::Play("star_progress"); })
        .SetId(CommonTweenKey())
        .SetTarget(*this)
        .Ended();
}

void ClearPopup::OnStarLanded()
{
    // The blow of the star presses the panel in; the second step of the sequence in UpdateStars
    // brings it back to 1.
    panel->SetScale(0.96f);
    celebration->SetActive(true);
    coins->Rain(Param().bonusCoin, starRect->Position());
}

void ClearPopup::UpdateButtonVisibility(bool visible)
{
    quitButton->SetActive(visible);
    nextButton->SetActive(visible);
}

// ---- offers

void ClearPopup::OnEnabled()
{
    // The id is ignored, as a change to any item may alter what the banner has to offer.
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&) { UpdateBanner(); });
}

void ClearPopup::OnDisabled() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void ClearPopup::UpdateBanner()
{
    // The first banner comes at level 5. The check also holds while levelIndex is still 0, should
    // a store signal arrive before the result is read.
    if (levelIndex <= lastLevelWithoutLobby + 1) return; // nothing is sold to who has not seen the lobby yet
    if (bundleBanners && bundleBanners->Redraw() > 0) bundleBanners->SlideIn().Start();
}

// ---- leaving

void ClearPopup::HandleEscapeKey()
{
    // While the buttons are hidden the escape key is barred too, or it would cut the celebrations
    // short.
    if (!quitButton->IsActiveSelf() || !CanEscape()) return;
    SimpleSound::Play("button_click");
    OnClickQuit();
}
