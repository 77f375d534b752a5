/*
 * Remembers when the player was last here and rewards a long absence. The time is renewed at each
 * lobby setup unless a gift is due; the entry step then claims the gift, shows it and plays its
 * animations. The gift's extra moves wait in a saved value until OnAfterAddMove adds them to the
 * stake and clears it.
 */
#include "game/lobby/welcome_back/WelcomeBackHelper.h"

#include "game/data/SavedValue.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/welcome_back/WelcomeBackPopup.h"
#include "game/Prelude.h"
#include "game/rewards/AddMoveEffect.h"
#include "game/rewards/RewardManager.h"
#include "game/rewards/Stake.h"

using namespace Custom;

static constexpr int DaysForAGift = 7, DaysForTheLargeGift = 15;
// It follows him, or each phone that has lain idle would welcome him anew.
static SavedValue<DateTime> lastPlayedTime{std::string(WelcomeBackHelper::SaveKey), InCloud};
// Stored, or a kill before the next level would take this part of the gift.
static SavedValue<int> additionalMove{"WELCOME_BACK_ADDITIONAL_MOVE", InCloud};

static const EntryStep welcomesBack("WelcomeBack", {.First = EntryPhase::Owed + 60}, WelcomeBackHelper::ShowWelcomeBackIfCan);
static const ListEntry keepsTheGiftsMoves(RewardManager::CountHandlers, ItemId::WelcomeBackMove,
                                          [](int count, std::string_view) { WelcomeBackHelper::CacheAdditionalMove(count); });
// Whichever way he enters: one who plays for a week without a restart has not been away.
static const ListEntry notesTheVisit(Lobby::BeforeSetup, 0, WelcomeBackHelper::CheckWelcomeBack);

// With no stored time the answer is now, so a new player has been away for no time and gets no
// gift.
DateTime WelcomeBackHelper::LastPlayedTime() { return lastPlayedTime() == DateTime() ? PlayerPrefsHelper::Now() : lastPlayedTime(); }
void WelcomeBackHelper::SetLastPlayedTime(DateTime value) { lastPlayedTime = value; }

void WelcomeBackHelper::CheckWelcomeBack()
{
    const DateTime now = PlayerPrefsHelper::Now();
    // A longer absence is left as it is, or the gift would be lost before ShowWelcomeBackIfCan
    // could measure it. After 3 days the time is renewed, after 8 it is kept.
    if (now - LastPlayedTime() <= TimeSpan::FromDays(DaysForAGift)) SetLastPlayedTime(now);
}

RewardInfos WelcomeBackHelper::GetRewardInfos(TimeSpan elapsedTime)
{
    if (elapsedTime < TimeSpan::FromDays(DaysForAGift)) return {};
    // 14 days give 1000 coins and 5 moves, 15 days give 2000 and 10.
    const bool isLarge = elapsedTime >= TimeSpan::FromDays(DaysForTheLargeGift);
    return {RewardInfo::Coin(isLarge ? 2000 : 1000),
            RewardInfo::HeartInfinite(60),
            RewardInfo::InfiniteLine(60),
            RewardInfo::InfiniteBomb(60),
            RewardInfo::InfiniteRainbow(60),
            RewardInfo::Create(ItemId::WelcomeBackMove, isLarge ? 10 : 5)};
}

int WelcomeBackHelper::AdditionalMove() { return additionalMove(); }
// The count replaces what was waiting; it is not added to it.
void WelcomeBackHelper::CacheAdditionalMove(int count) { additionalMove = count; }

void WelcomeBackHelper::OnAfterAddMove()
{
    // The stake must read the count before the next line sets it to zero.
    GameSave::Stake::Add(RewardInfo::Create(ItemId::WelcomeBackMove, AdditionalMove()));
    CacheAdditionalMove(0);
}

Task<> WelcomeBackHelper::ShowWelcomeBackIfCan()
{
    // Renewing first settles the border: at exactly 7 days the visit is noted and no gift follows,
    // though GetRewardInfos alone would give one.
    CheckWelcomeBack();
    const RewardInfos rewards = GetRewardInfos(PlayerPrefsHelper::Now() - LastPlayedTime());
    if (rewards.empty()) co_return;
    // The callback ends the absence by renewing the time, so that it is not rewarded twice. If the
    // claim is refused, no popup opens.
    if (!RewardManager::Claim({rewards, "welcome_back", GainWhere::WelcomeBack}, [] { SetLastPlayedTime(PlayerPrefsHelper::Now()); }))
        co_return;

    // Taken before the popup, as the player may leave the lobby while it is open; the animations
    // after it are then skipped.
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PopupUtility::ShowAsync<WelcomeBackPopup>(rewards);
    entered.ThrowIfCancelled();
    // Kept as a task so that the badge animation can be started before it is awaited; the step
    // does not finish until the gains have.
    Task<> gains = GainAnimateHelper::GainRewardsIfCan(GainWhere::WelcomeBack);
    if (CanAddMove())
    {
        co_await Frame.Delay(1);
        const Weak<AddMoveEffect> moveEffect = AddMoveEffect::Create(true);
        if (Assertion::Check(bool(moveEffect), "(ShowWelcomeBackIfCan) moveEffect is null!"))
            co_await moveEffect->AnimateBadgeAsItem(AdditionalMove());
    }
    co_await std::move(gains);
}
