/*
 * Describes the levels of the map to the rest of the game as one entry in the list of level kinds,
 * under the Normal mode. The entry bundles the look, the price and the popups. A life is checked
 * with CanPay, taken with Pay and returned with GiveBack, while the popups before, after and on
 * leaving are handed over as functions.
 */
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/flow/level_popups/ClearPopup.h"
#include "game/flow/level_popups/FailPopup.h"
#include "game/flow/level_popups/PlayExitPopup.h"
#include "game/flow/level_popups/ReadyPopup.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelLife.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/Stake.h"

namespace Custom
{

static DynamicThemeHelper::Theme ThemeOf(int level) { return ConvertToTheme(LevelDifficultyHelper::Instance().GetLevelDifficulty(level)); }

static bool HasALife()
{
    // Asking has a side effect: without a heart the purchase popup opens, and the answer is still
    // no.
    if (HeartSystemHelper::IsAnyHeart()) return true;
    PopupUtility::Show<HeartPurchasePopup>();
    return false;
}

static void PayALife()
{
    // A heart is put at stake only when Pay reports that one was taken.
    if (LevelLife::Pay()) GameSave::Stake::Add(RewardInfo::HeartCount(1));
}

static Task<bool> ShowReadyPopup(int level)
{
    const PlayButtonResult choice = co_await PopupUtility::ShowAsync<ReadyPopup>(level);
    co_return choice.goToLevel;
}

static const ListEntry levelsOfTheMap(LevelKind::All, LevelPlayMode::Normal, []
{
    return LevelKind{.isOfTheMap = true,
                     .StageName = [](const PlayPageParam& level)
    { return fmt::format("000_NORMAL/000_NORMAL/{0}", level.oneBasedLevelIndex); },
                     .Theme = ThemeOf,
                     .Background = LevelEpisodeData::GetPlayBg,
                     .CanPay = HasALife,
                     .Pay = PayALife,
                     .GiveBack = [] { HeartSystemHelper::GainHeart(1, GainFrom::Unknown); },
                     .AskToPlay = ShowReadyPopup,
                     .AfterWin = ClearPopup::ShowClearPopup,
                     .AfterLoss = FailPopup::ShowFailPopup,
                     .AskToLeave = [] { return PopupUtility::ShowAsync<PlayExitPopup>(); }};
});

}
