/*
 * Keeps the count of wins in a row, with the boosters, gifts and shields that depend on it. Wins,
 * losses and quits arrive through the list entries further down, which call the methods of the
 * class. A win raises the count first and then looks up the gift for the new number. A failed
 * level notes its streak in openLoss, may offer a shield, and is settled by BookLoss, at once or
 * on a later entry; a quit is settled without an offer. LastProgressOnBadge keeps the number last
 * shown, so a difference from the current streak means that the badge has something to play.
 */
#include "game/events/win_streak/WinStreakHelper.h"

#include "engine/core/Patience.h"
#include "game/analytics/LogHelper.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/SeasonEvent.h"
#include "game/events/win_streak/WinStreakPopups.h"
#include "game/flow/level_popups/ClearPopup.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/ReadyPopupBase.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/rewards/RewardManager.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/ui/MessageBoxAnim.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"

using namespace Custom;

// Counts offers that were closed without buying. TryProtectOnFailLevel stops asking when this
// reaches OfferCountPerDay, and a purchase sets it back to 0.
static const CountToday declinedOffers("TODAY_WIN_STREAK_PROTECTED_POPUP_SHOWN_COUNT");

// ---- the streak

bool WinStreakHelper::IsAvailableLevel()
{
    // While this is false, CurrentWinStreak() reads 0, but the stored streak is not erased.
    return PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel && SeasonRecord::MayRun("WinStreak");
}

// The record can only rise here, so a loss, which sets 0, leaves it as it was.
void WinStreakHelper::Set(int streak)
{
    EventStanding::WinStreak = streak;
    EventStanding::HighestWinStreak = std::max(HighestWinStreak(), EventStanding::WinStreak());
}

void WinStreakHelper::SetCurrentWinStreakForce(int value)
{
    Set(value);
    // With both numbers equal, NeedShowUpdateBadge() is false and the badge has no change to play.
    LastProgressOnBadge = value;
}

bool WinStreakHelper::AddWinStreak()
{
    if (!Assertion::Check(IsAvailableLevel(), "(WinStreakController.AddWinStreak) WinStreakController is not Available!!")) return false;
    // The old number has to be kept before Set. Going from 4 to 5 leaves 4 here, and
    // NeedShowUpdateBadge() stays true until SyncCachedData() makes it 5.
    LastProgressOnBadge = CurrentWinStreak();
    Set(CurrentWinStreak() + 1);
    return true;
}

void WinStreakHelper::OnClearHighestLevel()
{
    // AddWinStreak asserts that the streak is open to the player. Asking first keeps an ordinary
    // win before the unlock from setting that off.
    if (!IsAvailableLevel() || !AddWinStreak()) return;
    LastEarnDate = PlayerPrefsHelper::Today();
    SendLog(true);
}

void WinStreakHelper::OnFailLevel()
{
    // With no streak there is nothing to lose, so no shield is spent either.
    if (CurrentWinStreak() == 0 || DynamicThemeHelper::CurrentTheme() == DynamicThemeHelper::Theme::DailyEvent) return;
    // A shield takes the whole loss: the streak, the badge's number and the log remain untouched.
    if (WinStreakProtectCount() > 0)
    {
        WinStreakProtectCount += -1;
        return;
    }
    // The log reads the current streak, so it must be sent before Set(0) to tell how long the lost
    // one was. After a win it is the other way round, and the log shows the new count.
    SendLog(false);
    LastProgressOnBadge = CurrentWinStreak();
    Set(0);
}

/// A loss is logged when that has been forgotten.
struct UsedItems
{
    float value = 0; // dollars
};
static const ListEntry keepsWhatWasUsed(LevelRecords::Ended, LevelRecords::Phase::Counts, [](const GameEndResult&, Ptr<PlayGameController>)
{ CurrentGameData::Part<UsedItems>().value = LogHelper::SpendItemValueOnThisLevel; });

void WinStreakHelper::SendLog(bool isClear)
{
    using Q7NPlatform::Store::Wallet;
    const Ptr<PlayGameController> level = CurrentGameData::PlayController();
    const std::string stage =
        fmt::format("000_NORMAL/000_NORMAL/{0}@{1}", CurrentGameData::LevelIndex(), level ? level->Author().value_or("") : "");
    const auto* const coins = Wallet::Get(ItemId::Coin);
    const float spentCoins = float(ContinueManager::UsedCoinOnThisPlay()) * LogHelper::GetDollarValue(ItemId::Coin);
    // A win can read the spent value directly, while a loss needs the copy kept in UsedItems. A
    // wallet without an entry for coins is logged as -1.
    LogHelper::SendCustomLog("Win_Streak", {stage, ContinueManager::TryCount(), isClear ? 1 : 0, CurrentWinStreak(), spentCoins,
                                            isClear ? LogHelper::SpendItemValueOnThisLevel : CurrentGameData::Part<UsedItems>().value,
                                            coins ? coins->count : -1, HighestWinStreak()});
}

// ---- what it brings

WinStreakRewardData WinStreakHelper::GetCurrentReward()
{
    // A streak of 1 or 2 gives a line piece and a fly-away piece, 3 or 4 puts a rainbow piece
    // between them, and 5 or more adds two moves. The order matters, because tiles and places on
    // the cone are matched by index: the rainbow piece gets the raised middle place.
    const int tier = CurrentRewardTier();
    WinStreakRewardData reward;
    if (tier == 0) return reward;
    reward.boosterEntities.push_back(New<CustomLinePiece>(LineDirection::RANDOM));
    if (tier > 1) reward.boosterEntities.push_back(New<CustomRainbowPiece>(0));
    reward.boosterEntities.push_back(New<CustomFlyAwayPiece>());
    reward.moveCount = tier == MaxTier ? 2 : 0;
    return reward;
}

RewardInfos WinStreakHelper::BonusRewardOf(int streak)
{
    if (streak == 10 || streak == 20 || streak == 50) return {RewardInfo::Coin(500), RewardInfo::HeartInfinite(30)};
    // The lower bound is needed because 0 is divisible by 100 too. So 100 and 200 bring a gift, 0
    // and 150 none.
    if (streak < 100 || streak % 100 != 0) return {};
    return {RewardInfo::Coin(1000),    RewardInfo::HeartInfinite(60), RewardInfo::Hammer(1),
            RewardInfo::HoneyBrush(1), RewardInfo::HoneyStick(1),     RewardInfo::MiniBomb(1)};
}

/// Of the level that was won last.
struct EarnedBonus
{
    RewardInfos rewards;
};

void WinStreakHelper::GiveBonusReward()
{
    // This reads the streak as it is now, so the win must have been added before the call.
    const RewardInfos rewards = BonusRewardOf(CurrentWinStreak());
    if (rewards.empty()) return;
    LogHelper::SendCustomLog("winstreak_bonus", {CurrentWinStreak()});
    // A claim that does not succeed leaves EarnedBonus empty, and so nothing is celebrated.
    if (!RewardManager::Claim({rewards, "winstreak", Origin})) return;
    CurrentGameData::Part<EarnedBonus>().rewards = rewards;
    SeasonEvent::Paid(rewards);
}

// ---- the shield

Task<> WinStreakHelper::TryProtectOnFailLevel()
{
    // A shield is offered from a streak of 5 on, to a player who holds none and has not bought one
    // today.
    if (CurrentRewardTier() < MaxTier || WinStreakProtectCount() > 0 || StoreSystem::DidBuyToday(ShieldShopId)) co_return;
    // One that could not be shown was not declined.
    if (!BasePopupHandler::DidShowToday(BuyWinStreakProtectPopup::DescribedName)) declinedOffers = 0;
    if (declinedOffers() >= OfferCountPerDay) co_return;
    const bool isBought = co_await PopupUtility::ShowAsync<BuyWinStreakProtectPopup>();
    declinedOffers = isBought ? 0 : declinedOffers() + 1;
}

void WinStreakHelper::AddShield()
{
    WinStreakProtectCount += 1;
    WinStreakProtectedSuccessCount += 1;
}

// ---- what is seen of it

void WinStreakHelper::SyncCachedData()
{
    // Before the unlock the current streak reads 0, and copying that would overwrite the number
    // that was really shown last.
    if (IsAvailableLevel()) LastProgressOnBadge = CurrentWinStreak();
}

bool WinStreakHelper::CanShowBadge()
{
    if (DynamicThemeHelper::CurrentTheme() == DynamicThemeHelper::Theme::DailyEvent) return false;
    if (!IsAvailableLevel()) return bool(PopupUtility::CurrentPopup().As<ReadyPopupBase>()); // with a lock
    // Once the streak is open, the badge stays away until its popup has introduced it.
    return BasePopupHandler::HaveEverSeen(WinStreakPopup::DescribedName);
}

// The theme is tested as in OnFailLevel, so there is no warning where a loss would cost nothing.
// Shields are not considered: giving up would still use one.
bool WinStreakHelper::NeedShowWarning()
{
    return CurrentWinStreak() > 0 && CurrentGameData::Kind().isOfTheMap && !LevelLife::IsTrial() &&
           DynamicThemeHelper::CurrentTheme() != DynamicThemeHelper::Theme::DailyEvent;
}

bool WinStreakHelper::CanShowPopup() { return IsAvailableLevel() && !PlayerInfo::IsClearedMaxLevel(); }

Task<bool> WinStreakHelper::ShowPopupForceIfCan()
{
    Q7NLogger::Log("Called WinStreakHelper:ShowPopupForceIfCan()");
    // TakeTurn comes last, so a turn is taken only when the popup is really going to be shown.
    if (!CanShowPopup() || BasePopupHandler::HaveEverSeen(WinStreakPopup::DescribedName) || !Invitations::TakeTurn()) co_return false;
    co_return co_await PopupUtility::ShowAsync<WinStreakPopup>();
}

// ---- where it takes part

namespace
{

/// A level of the map counts once, and one of a cup each time.
const ListEntry countsWins(LevelRecords::Cleared, LevelRecords::Phase::Earns, [](const GameEndResult& result)
{
    const PlayPageParam& level = *result.playPageParam;
    // With level 40 as the highest cleared, winning level 12 again returns here, while level 40
    // goes on. Other modes are not compared at all.
    if (level.LevelPlayMode == LevelPlayMode::Normal && level.oneBasedLevelIndex < PlayerInfo::HighestClearedLevelIndex()) return;
    WinStreakHelper::OnClearHighestLevel();
    WinStreakHelper::GiveBonusReward();
});

const ListEntry hasABonus(ClearPopup::HasCelebration, 10, [] { return !CurrentGameData::Part<EarnedBonus>().rewards.empty(); });
const ListEntry celebratesTheBonus(ClearPopup::Celebrations, 10, []() -> Task<>
{
    // Taking the rewards out empties the store, so they are celebrated once and HasCelebration is
    // false from then on.
    const RewardInfos rewards = std::exchange(CurrentGameData::Part<EarnedBonus>().rewards, {});
    if (!rewards.empty()) co_await PopupUtility::ShowAsync<CongratWinStreakPopup>(rewards);
});

/// Who has left the level before its feast sees his gifts come here.
const EntryStep fliesWhatWasNotSeen("WinStreakBonus", {.FromLevel = EntryPhase::Owed + 15},
                                    [] { return GainAnimateHelper::GainRewardsIfCan(WinStreakHelper::Origin); });

/// The streak that is lost. While the offer is open, that is not booked yet. Whoever ends the game there finds it booked at the next start.
SavedValue<int> openLoss{"WIN_STREAK_OPEN_LOSS", OnPhone};

// Wins given while the loss was open must survive it. If 7 was noted and the streak is now 9, the
// loss sets 0 and the 2 newer wins are put back. If a shield was used the streak is still 9, and
// the test for 0 leaves it alone.
void BookLoss()
{
    const int winsSince = WinStreakHelper::CurrentWinStreak() - openLoss(); // the server may have given some
    openLoss = 0;
    WinStreakHelper::IsShieldOrdered = false;
    WinStreakHelper::OnFailLevel();
    if (winsSince > 0 && WinStreakHelper::CurrentWinStreak() == 0) WinStreakHelper::SetCurrentWinStreakForce(winsSince);
}

const ListEntry offersAShield(LevelRecords::Failed, LevelRecords::Phase::Asks, [](GameEndResult) -> Task<>
{
    // Saved before the offer opens, as the program may end while the player is deciding. The entry
    // step below then finds a value other than 0 and settles the loss.
    openLoss = WinStreakHelper::CurrentWinStreak();
    co_await WinStreakHelper::TryProtectOnFailLevel();
    BookLoss();
});

/// A shield that he has ordered for it may still be on its way from the store.
const EntryStep booksAnOpenLoss("WinStreakLoss", {.First = EntryPhase::Owed + 5}, []() -> Task<>
{
    if (openLoss() == 0) co_return;
    constexpr double longest = 5;
    // The wait is limited, so a shield that does not arrive cannot hold up the entry for good. The
    // loss is booked either way, and uses the shield if it has come.
    if (WinStreakHelper::IsShieldOrdered()) co_await AtMost(longest, [] { return WinStreakHelper::WinStreakProtectCount() > 0; });
    BookLoss();
});

const ListEntry endsWithALevel(LevelRecords::Quit, LevelRecords::Phase::Counts, [](const GameEndResult& result)
{
    // Quitting gets no offer, but OnFailLevel still spends a shield that is already there.
    if (LevelKind::Of(result.playPageParam->LevelPlayMode).isOfTheMap) WinStreakHelper::OnFailLevel();
});

const ListEntry keepsShields(StoreSystem::Bought, WinStreakHelper::ShieldShopId, [](auto&) { WinStreakHelper::AddShield(); });
const ListEntry unusedShieldsComeAlong(DataSync::TwoSaves::ComesAlong, 0, [](const DataSync::TwoSaves::GivenUp& givenUp)
{
    const auto bought = std::ranges::count(givenUp.purchases, WinStreakHelper::ShieldShopId, &PaidPurchase::item);
    // The smaller number counts, so shields already used do not return. Three purchases with one
    // shield left bring one; two shields without a purchase in that save bring none.
    WinStreakHelper::WinStreakProtectCount += std::min(int(bought), givenUp.save.NumberOf(WinStreakHelper::WinStreakProtectCount.Key));
});

const ListEntry comesAsAGift(KasbrinRewardHelper::Commands, "win_streak_add",
                             [](int amount) { WinStreakHelper::SetCurrentWinStreakForce(WinStreakHelper::CurrentWinStreak() + amount); });

const DataSyncTarget syncsTheOffers([](SyncDataContainer& container)
{
    // The count is synced together with its day, since it is only valid for that day.
    container.AddSyncData(declinedOffers.Count.Key, DataType::Int);
    container.AddSyncData(declinedOffers.Day.Key, DataType::String);
});

const EntryStep explainsItself("LevelWinStreak", {.FromLevel = EntryPhase::Offers + 20}, []() -> Task<>
{
    if (co_await WinStreakHelper::ShowPopupForceIfCan()) LevelPageEnterTask::AddShowReadyPopup();
});

// ---- for testers

std::string StatusForTesters()
{
    const auto word = [](bool isTrue) { return isTrue ? "True" : "False"; };
    return fmt::format(
        "Current Win Streak: {0} (Highest Rank: {1})\nCurrent Tier: {2}\nWait Upgrade Animation: {3}\nHave Ever Shown Popup: {4}",
        WinStreakHelper::CurrentWinStreak(), WinStreakHelper::HighestWinStreak(), WinStreakHelper::CurrentRewardTier(),
        word(WinStreakHelper::NeedShowUpdateBadge()), word(BasePopupHandler::HaveEverSeen(WinStreakPopup::DescribedName)));
}

void ResetAllOnDebug()
{
    if (!Define::IsTesting()) return;
    // Setting the streak to 0 does not lower the record, which is why that is cleared separately
    // below.
    WinStreakHelper::SetCurrentWinStreakForce(0);
    BasePopupHandler::SetHaveEverSeen(WinStreakPopup::DescribedName, false);
    EventStanding::HighestWinStreak = 0;
    WinStreakHelper::WinStreakProtectedSuccessCount = 0;
}

const ListEntry cheats(CheatElements::All, CheatGroup::WinStreak, []
{
    const auto win = [](int times)
    {
        // Each round raises the streak and sends its log like a real win, but GiveBonusReward is
        // not called, so passing 10 or 20 this way brings no gift.
        for (int i = 0; i < times; ++i) WinStreakHelper::OnClearHighestLevel();
    };
    return std::vector{
        PanelRow::Info(StatusForTesters),
        PanelRow::Buttons({{"Win", [win] { win(1); }},
                           {"Win 10", [win] { win(10); }},
                           {"Lose", WinStreakHelper::OnFailLevel},
                           {"Reset", ResetAllOnDebug}}),
        PanelRow::Entry("Set the streak",
                        [](const std::string& text)
    {
        int streak = 0;
        if (FromText(streak, Trim(text))) WinStreakHelper::SetCurrentWinStreakForce(streak);
        else MessageBoxAnim::ShowText("Invalid Value: " + text, 1000, 1);
    }),
    };
});

}
