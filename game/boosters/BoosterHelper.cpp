/*
 * Answers which boosters the player may use, and carries his choices from the menu into a level.
 * The chosen play booster and the step that places pieces belong to the current game data, while
 * unlocks and unlimited times are stored values. Ready boosters gather in selectedReadyBoosters,
 * with selectedByTime marking those that an unlimited time chose for him. ApplyReadyBoosters
 * empties the selection, hands the pieces to the step and pays for those that are not free, so
 * Initialize has to find the step first.
 */
#include "game/boosters/BoosterHelper.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/use/CustomCheckBoosterStep.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/RewardManager.h"
#include "game/rewards/Stake.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/ui/tutorial/ILesson.h"
#include "platform/store/Wallet.h"

#include <list>

using namespace Custom;
using Q7NPlatform::Store::Wallet;

namespace
{

struct BoostersInLevel
{
    Weak<PlayBoosterHandler> selected;
    BoosterType selectedType = BoosterType::NONE;
    Weak<CheckBoosterStep> step; // places the ready boosters
};
BoostersInLevel& InLevel() { return CurrentGameData::Part<BoostersInLevel>(); }

}

static const DataSyncTarget syncsTheUnlocks([](SyncDataContainer& container)
{
    // Forced unlocks of play boosters are not added to the synced data, as the loop covers the
    // ready types alone.
    for (const BoosterType type : BoosterData::ReadyBoosterTypes)
        container.AddSyncData(BoosterHelper::IsUnlockForced(type).Key, DataType::Int);
});

static const auto keepUnlimitedTimes = []
{
    // A std::list does not move its elements, so the entries stay at the address where they were
    // built while others are added and when the list is returned.
    std::list<ListEntry<decltype(RewardManager::TimeHandlers)>> handlers;
    for (const BoosterType type : AllOf<BoosterType>())
        if (const std::string_view itemId = BoosterExtension::ToItemId(type); !itemId.empty())
            handlers.emplace_back(RewardManager::TimeHandlers, itemId,
                                  [itemId](int minute) { BoosterHelper::AddInfiniteBoosterTime(itemId, minute); });
    return handlers;
}();

// ---- the catalogue

const BoosterData& BoosterHelper::Data()
{
    [[clang::no_destroy]] static const BoosterData data;
    return data;
}

int BoosterHelper::GetUnlockLevel(BoosterType type)
{
    const Ptr<BoosterInfo> info = GetBoosterInfo(type);
    // Level 0 for a type outside the catalogue, which makes IsBoosterUnlocked true for it at any
    // level from 0 up.
    return info ? info->GetMinLevelIndex() : 0;
}

Ptr<BoosterHandler> BoosterHelper::GetBoosterButton(BoosterType type)
{
    const Ptr<BoosterInfo> info = GetBoosterInfo(type);
    return info ? info->boosterHandler.IfAlive() : nullptr;
}

Ptr<Ability> BoosterHelper::GetBoosterAbility(BoosterType type)
{
    const Ptr<PlayBoosterInfo> info = GetBoosterInfo(type).As<PlayBoosterInfo>();
    return info ? info->ability.Get() : nullptr;
}

// ---- what the player may use

ValueAt<bool> BoosterHelper::IsUnlockForced(BoosterType type) { return ValueAt<bool>("BOOSTER_UNLOCK_FORCED_" + NameOf(type)); }

bool BoosterHelper::IsBoosterUnlocked(BoosterType type, int levelIndex)
{
    // The player's progress counts as well as the level asked about: for a booster that unlocks at
    // 10, asking about level 5 still gives true once his next level is 12.
    return IsUnlockForced(type)() || std::max(levelIndex, LevelEpisodeData::NextLevelIndex()) >= GetUnlockLevel(type);
}

bool BoosterHelper::IsFirstAttempted(int levelIndex, BoosterType type)
{
    // True in the very level that unlocks the booster, until that level is cleared, or while a
    // lesson is showing. IsBoosterUsable then lets the player use it without owning one.
    return GetUnlockLevel(type) == levelIndex && (ILesson::IsShowing() || PlayerInfo::HighestClearedLevelIndex() < levelIndex);
}

bool BoosterHelper::IsBoosterUsable(BoosterType type, int levelIndex)
{
    // Comes before the unlock check, so a running unlimited time is enough even for a booster that
    // is still locked.
    if (IsInfiniteTime(type)) return true;
    if (!IsBoosterUnlocked(type, levelIndex)) return false;
    return IsFirstAttempted(levelIndex, type) || Wallet::GetItemCount(GetBoosterItemId(type)) > 0;
}

static ValueAt<bool> IsUnlockedFree(BoosterType type) { return ValueAt<bool>("FREE_UNLOCK_BOOSTER_" + NameOf(type)); }
void BoosterHelper::SetFreeUnlockBoosterKey(BoosterType type) { IsUnlockedFree(type) = true; }

BoosterType BoosterHelper::GetUnlockedPlayBoosterOn(int levelIndex)
{
    for (const BoosterType type : BoosterData::PlayBoosterTypes)
        if (GetUnlockLevel(type) == levelIndex && !IsUnlockedFree(type).IsStored()) return type;
    return BoosterType::NONE;
}

void BoosterHelper::ConsumeBoosterItem(std::string_view boosterItemId)
{
    // With none in stock nothing below happens: no event, no log and no wallet call. This matters
    // where a booster may be used without being owned.
    if (Wallet::GetItemCount(boosterItemId) < 1) return;
    OnConsumeBoosterItem(boosterItemId);
    LogHelper::SendUseBoosterLog(boosterItemId);
    BundleHelper::OnUseBooster(boosterItemId);
    // The stake is added only when the wallet reports that it took the item.
    if (Wallet::Use(boosterItemId, 1, "")) GameSave::Stake::Add(RewardInfo::Create(boosterItemId, 1));
    DataSyncMediator::UpdateData(false);
}

// ---- unlimited times

/// Those that are sold follow him to his other phones.
static const DataSync::LaterDate soldTimes[]{DataSync::LaterDate("TIMER_INFINITE_LINE"), DataSync::LaterDate("TIMER_INFINITE_BOMB"),
                                             DataSync::LaterDate("TIMER_INFINITE_RAINBOW")};

// For LINE, BOMB and RAINBOW this gives the same keys as soldTimes, so both refer to the same
// stored dates. The spelling has to stay equal in both places.
static ValueAt<DateTime> InfiniteEnd(BoosterType type) { return ValueAt<DateTime>("TIMER_INFINITE_" + NameOf(type)); }

TimeSpan BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType type)
{
    const ValueAt<DateTime> end = InfiniteEnd(type);
    if (!end.IsStored()) return {};
    const TimeSpan remaining = end() - PlayerPrefsHelper::Now();
    if (remaining > TimeSpan()) return remaining;
    // Reading the remaining time also tidies up: an end that has passed is removed, and later
    // calls stop at the IsStored test.
    end.Forget();
    return {};
}

void BoosterHelper::AddInfiniteBoosterTime(BoosterType type, int durationInMinute)
{
    // New time is added to what is left. With 10 minutes remaining, 30 more end 40 minutes from
    // now; after an expired time the remainder is zero, so they end 30 minutes from now.
    const DateTime end = PlayerPrefsHelper::Now() + GetInfiniteBoosterRemainTime(type);
    InfiniteEnd(type) = end.AddMinutes(durationInMinute);
    OnAddedInfiniteTime();
}

void BoosterHelper::AddInfiniteBoosterTime(std::string_view itemId, int durationInMinute)
{
    const BoosterType type = Data().FindBoosterByItemId(itemId);
    if (type == BoosterType::NONE) return;
    // The forced unlock is stored apart from the timer, so the booster stays unlocked after the
    // unlimited time has run out.
    if (!IsBoosterUnlocked(type, PlayerInfo::HighestClearedLevelIndex())) IsUnlockForced(type) = true;
    AddInfiniteBoosterTime(type, durationInMinute);
}

// ---- the chosen play booster

Ptr<PlayBoosterHandler> BoosterHelper::SelectedPlayBooster() { return InLevel().selected; }
BoosterType BoosterHelper::GetSelectedPlayBoosterType() { return InLevel().selectedType; }
void BoosterHelper::ClearSelectedPlayBooster() { SelectPlayBooster(nullptr); }

void BoosterHelper::SelectPlayBooster(Ptr<PlayBoosterHandler> selectedBooster, bool isGameEnd)
{
    InLevel().selected = selectedBooster;
    // The type is kept beside the weak handle, so it can still be read after the button itself is
    // gone.
    InLevel().selectedType = selectedBooster ? selectedBooster->BoosterType() : BoosterType::NONE;
    // At the end of a game the selection changes silently: the buttons are not refreshed and no
    // event is raised.
    if (isGameEnd) return;
    UpdatePlayBoosterHandlers();
    OnChangedSelectedPlayBooster();
}

void BoosterHelper::UpdatePlayBoosterHandlers()
{
    // Boosters without a living button are passed over, and each update runs in a Guard of its
    // own.
    for (const Ref<PlayBoosterInfo>& info : Data().PlayBoosterInfos())
        if (info->boosterHandler) Guard([&] { info->boosterHandler->UpdateBooster(); });
}

// ---- the chosen ready boosters

void BoosterHelper::ClearReadyBoosters()
{
    selectedReadyBoosters.clear();
    selectedByTime.clear();
}

void BoosterHelper::UnselectReadyBooster(BoosterIndex index)
{
    const auto found = std::ranges::find(selectedReadyBoosters, index);
    if (found != selectedReadyBoosters.end()) selectedReadyBoosters.erase(found);
    // The mark goes together with the selection. If it stayed, the same booster chosen later by
    // hand would count as free in ApplyReadyBoosters.
    std::erase(selectedByTime, index);
}

bool BoosterHelper::AddOrRemoveReadyBooster(BoosterIndex index)
{
    const bool wasSelected = IsReadyBoosterSelected(index);
    if (wasSelected) UnselectReadyBooster(index);
    else SelectReadyBooster(index);
    return !wasSelected;
}

bool BoosterHelper::IsAnyReadyBoosterSelectedExceptInfinite()
{
    // An empty selection gives false, because all_of holds for an empty range. With LINE on
    // unlimited time and BOMB without, the result is true.
    return !std::ranges::all_of(selectedReadyBoosters, IsInfiniteTime, BoosterExtension::ToBoosterType);
}

void BoosterHelper::TrySelectInfiniteBooster()
{
    for (const BoosterType type : BoosterData::ReadyBoosterTypes)
    {
        const BoosterIndex index = BoosterExtension::ToBoosterIndex(type);
        // A booster already chosen by hand is skipped and gets no mark, so UnselectInfiniteBooster
        // will later leave it selected.
        if (IsReadyBoosterSelected(index) || !IsInfiniteTime(type)) continue;
        SelectReadyBooster(index);
        selectedByTime.push_back(index);
    }
}

void BoosterHelper::UnselectInfiniteBooster(BoosterType type)
{
    const BoosterIndex index = BoosterExtension::ToBoosterIndex(type);
    // Takes back only what TrySelectInfiniteBooster chose; the erased mark is the proof of that.
    if (std::erase(selectedByTime, index) > 0) UnselectReadyBooster(index);
}

void BoosterHelper::GiveRandomFreeBooster(std::string_view zone)
{
    const BoosterType type = BoosterData::GetRandomFreeBoosterType();
    // The reward is given before the booster is selected, and ApplyReadyBoosters later consumes it
    // from the inventory like any other chosen one.
    RewardManager::GiveReward(RewardInfo::Create(GetBoosterItemId(type), 1), true, zone);
    SelectReadyBooster(BoosterExtension::ToBoosterIndex(type));
}

bool BoosterHelper::CanShowReadyTutorialNow()
{
    return !IsAnyReadyBoosterSelected() &&
           std::ranges::none_of(BoosterData::ReadyBoosterTypes, [](BoosterType type) { return IsUnlockForced(type)(); });
}

void BoosterHelper::Initialize(IPlayGameController& controller) { InLevel().step = FindAfterMoveStep<CustomCheckBoosterStep>(controller); }

void BoosterHelper::ApplyReadyBoosters(bool useInventoryItem)
{
    // The exchange empties the member before the loop starts, so the loop runs over its own copy
    // and a second call finds nothing to place or pay for.
    for (const BoosterIndex index : std::exchange(selectedReadyBoosters, {}))
    {
        AddWaitingBooster(index);
        const BoosterType type = BoosterExtension::ToBoosterType(index);
        // The erase stands first so that it runs for each booster and clears its mark. A marked
        // booster stays free even if its unlimited time ended between the choice and the start,
        // and one chosen by hand is free while such a time runs.
        const bool isFree = std::erase(selectedByTime, index) > 0 || IsInfiniteTime(type);
        if (useInventoryItem && type != BoosterType::NONE && !isFree) ConsumeBoosterItem(GetBoosterItemId(type));
    }
}

void BoosterHelper::AddWaitingBooster(BoosterIndex index)
{
    // Uses the step without a test, so Initialize must have set it for this level. An index that
    // is no ready booster makes no pieces and adds nothing.
    for (const Ref<Entity>& piece : BoosterData::GetReadyBoosterEntities(index)) InLevel().step->AddBooster(piece);
}

std::vector<BoosterIndex> BoosterHelper::WaitingBoosters()
{
    std::vector<BoosterIndex> waiting;
    // Before a level has its step, the answer is an empty list.
    if (!InLevel().step) return waiting;
    for (const Ref<Entity>& piece : InLevel().step->BoosterEntities())
        if (const BoosterType type = BoosterData::FindReadyBoosterByPiece(*piece); type != BoosterType::NONE)
            waiting.push_back(BoosterExtension::ToBoosterIndex(type));
    return waiting;
}
