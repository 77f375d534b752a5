/*
 * Runs a monthly season in which won levels bring keys, keys open doors in order, and doors give
 * up their free and golden gifts. A cleared level reaches EarnKey, whose keys stay new until
 * MarkKeysAsSeen moves them to the shown ones; StateOf derives what a door offers from keys, gift
 * bits and the pass, and Take pays by it. Gifts and keys lie in the PassRecord of the season begun
 * last, while bought passes lie in one list for all seasons. BeginIfDue has to run before keys or
 * passes are added, and Settle pays what is left before it closes a season. The static entries at
 * the end tie all this to the lobby, the shop, saves and pushes.
 */
#include "game/events/season_pass/PassEvent.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Extensions.h"
#include "game/data/OnlyOnce.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/economy/shop/piggy_bank/PiggyBankData.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/ui/PopupUtility.h"

#include <numeric>
#include <sstream>

using Custom::PlayerInfo;

// ---- the calendar

/// One season a month, from the first Friday to the last Sunday; that of February lasts the whole month. They are numbered from August 2023
/// on, whose season was a short one.
static std::optional<Season> MonthlySeason(int index)
{
    constexpr int first = 11, last = 90000;
    if (index < first || index > last) return std::nullopt;
    if (index == first) return Season{index, DateTime(2023, 8, 17, 8), DateTime(2023, 8, 31, 17)};

    // Index 12 is September 2023 and 13 is October. October 1 is a Sunday, day 0, so (5 + 7 - 0) %
    // 7 = 5 days lead to Friday the 6th; the 31st is a Tuesday, day 2, and two days back is Sunday
    // the 29th. The 7 keeps the remainder from going negative on a Saturday.
    const DateTime month = DateTime(2023, 8, 1).AddMonths(index - first);
    if (month.Month() == 2) return Season{index, month.AddHours(8), DateTime(month.Year(), 2, 28, 23, 59, 59)};
    constexpr int friday = 5;
    const DateTime lastDay = month.AddMonths(1).AddDays(-1);
    return Season{index, month.AddDays((friday + 7 - month.DayOfWeek()) % 7).AddHours(8),
                  lastDay.AddDays(-lastDay.DayOfWeek()).AddHours(17)};
}

static Seasons MonthlySeasons()
{
    const auto at = [](DateTime moment) -> std::optional<Season>
    {
        // A season stays within its calendar month, so the month of the moment names the one
        // candidate: August 2023 gives 0 + 8 + 3 = 11, January 2024 gives 12 + 1 + 3 = 16. The
        // moment is then held against both ends, which belong to the season; days between two
        // seasons give none.
        const std::optional<Season> season = MonthlySeason(12 * (moment.Year() - 2023) + moment.Month() + 3);
        return season && season->start <= moment && moment <= season->end ? season : std::nullopt;
    };
    return {at, MonthlySeason};
}

// ---- lists of bits

/// What cannot be read of them counts as 0, so that one damaged number does not close the others.
static std::vector<int> ReadFlags(const std::string& text)
{
    std::vector<int> all;
    std::istringstream numbers(text);
    for (std::string number; std::getline(numbers, number, ',');)
    {
        int flags = 0;
        all.push_back(FromText(flags, number) ? flags : 0);
    }
    return all;
}

// A list may be shorter than the index, as it grows only when something is set; what lies past its
// end reads as not set. So does -1, which stands for no season begun.
static bool HasFlag(const std::string& list, int index, int flag)
{
    const std::vector<int> all = ReadFlags(list);
    return index >= 0 && size_t(index) < all.size() && (all[size_t(index)] & flag) != 0;
}

static void SetFlag(SavedValue<std::string>& list, int index, int flag, bool isOn = true)
{
    if (index < 0) return;
    std::vector<int> all = ReadFlags(list());
    // Fills the gap with zeros, so that positions keep their meaning: flag 1 at index 3 of "1,2"
    // gives "1,2,0,1". The list may grow here but is never cut.
    all.resize(std::max(all.size(), size_t(index) + 1));
    all[size_t(index)] = isOn ? all[size_t(index)] | flag : all[size_t(index)] & ~flag;
    list = fmt::to_string(fmt::join(all, ","));
}

// These bits are in players' saves, so their values must stay. PassBought and FreeGiftTaken may
// both be 1, since they live in different lists: seasonFlags has one number for each season,
// TakenGifts one for each door.
constexpr int PassBought = 1; // of a season
constexpr int FreeGiftTaken = 1, PremiumGiftTaken = 2; // of a door

// ---- what is stored

PassRecord::PassRecord(int season)
    : Season(season), ShownKeys(fmt::format("SeasonPassMissionCount_{}", season), InCloud, 0, Within<0, 100000>),
      NewKeys(fmt::format("SeasonPassGotMissionCount_{}", season), InCloud, 0, Within<0, 100000>),
      StartUserLevel(fmt::format("SeasonPassStartUserLevel_{}", season), InCloud, -1),
      TakenGifts(fmt::format("PremiumPassTierRecord_{}", season), InCloud, "0"),
      IsTreasureTaken(fmt::format("SEASON_PASS_LAST_REWARD_GAINED_{}", season), InCloud),
      HasSeenPass(fmt::format("SeasonPassSeenPremium_{}", season), InCloud)
{}

PassEvent::PassEvent() : SeasonEvent("SeasonPass", "seasonpass_reward_", 30, MonthlySeasons())
{
    ShowDuePopupsAt({.First = EntryPhase::Events + 100, .FromLevel = EntryPhase::Events + 10, .InPlace = EntryPhase::Events + 100});
    OnUnlock.Add(*this, [this](int door) { Log(fmt::format("stage{}_unlocked", door)); });
    // Doors count from 0, and the log from 1. OnUnlock needs no + 1, because it is given the door
    // that comes next: when door 0 has opened it says 1, and taking the gift of door 0 is logged
    // as stage1_claim.
    OnClaim.Add(*this, [this](int door, RewardType type)
    { Log(IsTreasure(door) ? "stage_last_claim" : fmt::format("stage{}_claim", door + 1), NameOf(type)); });
    OnPurchase.Add(*this, [this] { Log("Purchase"); });
}

PassRecord& PassEvent::Record() const
{
    const int begun = Season.LastBegun();
    // The record is kept until another season has been begun; then the next call builds a new one.
    // A reference from here must therefore not be held across Season.Begin().
    if (record && record->Season == begun) return *record;
    // Goes first, so that no two records of the same season, with the same keys for their saved
    // values, exist at once, even when the season moves back by one.
    recordBefore.reset();
    record.emplace(begun);
    if (begun > 0) recordBefore.emplace(begun - 1);
    return *record;
}

PassEvent::Look PassEvent::LookOf(int season)
{
    // The numbers are those of MonthlySeason: 11 is August 2023, 25 October 2024, 27 December 2024
    // and 29 February 2025. A season that is not listed gets the classic look.
    switch (season)
    {
    case 11: return Look::Summer;
    case 25: return Look::Halloween;
    case 27: return Look::Christmas;
    case 29: return Look::Valentine;
    default: return Look::Classic;
    }
}

std::string PassEvent::KeyOf(std::string_view text) const
{
    // Cuts off the look that a key may already carry, so it can be given the result of an earlier
    // call: "SeasonPass@Halloween" under the Christmas look is tried as "SeasonPass@Christmas" and
    // falls back to "SeasonPass".
    const std::string usual(text.substr(0, text.find('@'))), ofTheLook = fmt::format("{}@{}", usual, NameOf(LookNow()));
    return LocalizationHelper::TryGetString(ofTheLook) ? ofTheLook : usual;
}

// The treasure is a door too and its gift is a premium one, so taking all the free gifts does not
// complete a season.
bool PassEvent::IsComplete() const { return Count(Door::Taken) == DoorCount(); }

// ---- keys

const RewardLadder& PassEvent::Ladder() const
{
    static const RewardLadder ladder = RewardLadder::Read("TierDataContainer2");
    return ladder;
}

int PassEvent::Keys() const { return std::min(Record().ShownKeys() + Record().NewKeys(), Ladder().TotalGoal()); }

void PassEvent::EarnKey()
{
    // Comes before CanEarn(), which asks for a running season: the level that finds a season due
    // also brings its first key.
    BeginIfDue();
    if (!CanEarn()) return;
    Record().NewKeys += 1;
    KeysToArrive += 1;
}

void PassEvent::MarkKeysAsSeen()
{
    // With 3 keys shown and 2 new, 5 become shown and none new. Keys() gives the same sum before
    // and after, so no door changes its state by being looked at.
    PutOnTheWay(Keys());
    KeysToArrive = 0;
    if (IconShows.IsStored()) IconShows.Forget();
}

void PassEvent::PutOnTheWay(int keys)
{
    // Must be asked before ShownKeys is overwritten. Without it, each look at an unchanged number
    // of keys would announce the same door again.
    const bool isNews = keys != Record().ShownKeys();
    Record().ShownKeys = keys;
    Record().NewKeys = 0;
    const int door = Ladder().StepAt(keys);
    // Announces a door when the keys stand exactly at its beginning; past the last step there is
    // none to announce. ShownKeys is already written here, since the listener's Log reads it.
    if (isNews && door < int(Ladder().steps.size()) && keys == Ladder().GoalBefore(door)) OnUnlock(door);
}

void PassEvent::NoteStartLevel()
{
    // -1 means not noted yet, so later calls in the season leave the first level as it is.
    if (Record().StartUserLevel() < 0) Record().StartUserLevel = PlayerInfo::HighestClearedLevelIndex();
}

// ---- doors

const RewardInfos& PassEvent::GiftsBehind(int door, RewardType type) const
{
    static const RewardInfos none, treasure{RewardInfo::Hammer(1), RewardInfo::Coin(1000), RewardInfo::Rainbow(1)};
    const bool isFree = type == RewardType::Free;
    // Has to come before the steps are read: the treasure's number equals the number of steps, one
    // past the last of them. Any other door must be within the ladder.
    if (IsTreasure(door)) return isFree ? none : treasure;
    const RewardLadder::Step& step = Ladder().steps.at(size_t(door));
    return isFree ? step.rewards : step.premiumRewards;
}

RewardType PassEvent::TypeShownAt(int door) const
{
    // A missing free gift counts as taken, so a door with a golden gift alone is golden from the
    // start, as the treasure is.
    const bool isGolden = IsTaken(door, RewardType::Free) && !GiftsBehind(door, RewardType::Premium).empty();
    return isGolden ? RewardType::Premium : RewardType::Free;
}

// The treasure opens together with the last step. With 3 steps it is door 3: all keys make StepAt
// 3, and 3 > 3 - 1 holds for it just as 3 > 2 does for door 2.
bool PassEvent::IsReached(int door, int keys) const { return Ladder().StepAt(keys) > door - int(IsTreasure(door)); }

bool PassEvent::IsTaken(int door, RewardType type) const
{
    // No gift counts as taken, which lets StateOf treat doors with one gift like those with two.
    // It also answers for the free side of the treasure, whose saved flag concerns the golden
    // side.
    if (GiftsBehind(door, type).empty()) return true;
    if (IsTreasure(door)) return Record().IsTreasureTaken();
    return HasFlag(Record().TakenGifts(), door, type == RewardType::Free ? FreeGiftTaken : PremiumGiftTaken);
}

PassEvent::Door PassEvent::StateOf(int door, int keys, bool hasPass) const
{
    // A reached door with both gifts goes, without a pass, from Ready to NeedsPass once the free
    // one is taken, back to Ready when the pass is bought, and then to Taken. Ready thus does not
    // promise that the golden gift can be had. The treasure has no free gift and starts at
    // NeedsPass or Ready.
    const bool isFreeTaken = IsTaken(door, RewardType::Free);
    if (isFreeTaken && IsTaken(door, RewardType::Premium)) return Door::Taken;
    if (!IsReached(door, keys)) return Door::Ahead;
    return isFreeTaken && !hasPass ? Door::NeedsPass : Door::Ready;
}

int PassEvent::Count(Door state, int keys) const
{
    // Asked once for all doors, because HasPass() reads the whole text of seasonFlags each time.
    const bool hasPass = HasPass();
    int count = 0;
    for (int door = 0; door < DoorCount(); ++door) count += StateOf(door, keys, hasPass) == state;
    return count;
}

void PassEvent::MarkTaken(int door, RewardType type)
{
    // The saved value is written before OnClaim, so listeners find the door in its new state.
    if (IsTreasure(door)) Record().IsTreasureTaken = true;
    else SetFlag(Record().TakenGifts, door, type == RewardType::Free ? FreeGiftTaken : PremiumGiftTaken);
    OnClaim(door, type);
}

void PassEvent::AddTogether(RewardInfos& sum, const RewardInfos& more)
{
    for (const RewardInfo& reward : more)
    {
        // Joins by item: 100 coins and then 50 coins with a hammer make 150 coins and one hammer.
        const auto same = std::ranges::find(sum, reward.itemId, &RewardInfo::itemId);
        if (same == sum.end()) sum.push_back(reward);
        else same->count += reward.count;
    }
}

RewardInfos PassEvent::Take(const std::vector<int>& doors)
{
    // A season that is over but not settled still pays; Settle depends on that.
    if (Phase() != SeasonPhase::Running && Phase() != SeasonPhase::Owing) return {};
    RewardInfos taken;
    for (const int door : doors)
    {
        // The range is checked first, as StateOf may only be asked about existing doors. The state
        // is read anew for each entry, so a door listed twice does not pay the same gift again
        // once it is marked.
        if (door < 0 || door >= DoorCount() || StateOf(door) != Door::Ready) continue;
        for (const RewardType type : {RewardType::Free, RewardType::Premium})
        {
            // Ready may mean that one gift of two is left, or that the golden one still needs the
            // pass; so each type is checked by itself.
            if (IsTaken(door, type) || (type == RewardType::Premium && !HasPass())) continue;
            const RewardInfos& gifts = GiftsBehind(door, type);
            // MarkTaken is handed to Pay with the gifts, and only what Pay confirms joins the sum
            // that is shown to the player.
            if (Pay(gifts, [&] { MarkTaken(door, type); }, NameOf(type) + (IsTreasure(door) ? "_final" : ""))) AddTogether(taken, gifts);
        }
    }
    return taken;
}

RewardInfos PassEvent::TakeAll()
{
    // DoorCount() includes the treasure. Doors that are not ready may be in the list, since Take
    // passes over them.
    std::vector<int> all(static_cast<size_t>(DoorCount()));
    std::iota(all.begin(), all.end(), 0);
    return Take(all);
}

RewardInfos PassEvent::GoldenGifts() const
{
    RewardInfos gifts;
    // While the season runs, doors still ahead count as well, because their keys can yet be won.
    // Once it is over, only reached doors with an untaken golden gift do.
    for (int door = 0; door < DoorCount(); ++door)
        if (Phase() != SeasonPhase::Owing || HasGiftForPass(door)) AddTogether(gifts, GiftsBehind(door, RewardType::Premium));
    return gifts;
}

// ---- the pass

bool PassEvent::IsTooLateForPass() const
{
    // Running is never too late, and outside Running and Owing it is. In between, one reached door
    // with a golden gift left is enough to make the pass worth something.
    if (Phase() != SeasonPhase::Owing) return Phase() != SeasonPhase::Running;
    for (int door = 0; door < DoorCount(); ++door)
        if (HasGiftForPass(door)) return false;
    return true;
}

bool PassEvent::HasPass() const { return HasFlag(seasonFlags(), Season.LastBegun(), PassBought); }

void PassEvent::OpenGoldenDoors()
{
    // Saved before the event goes out, so that the purchase is logged with the pass as owned.
    SetFlag(seasonFlags, Season.LastBegun(), PassBought);
    OnPurchase();
}

void PassEvent::AddPass()
{
    // May spend a waiting pass on the season that begins here. With one waiting, that one opens
    // the doors, the count falls to 0, and the pass just added raises it to 1 for a later season.
    BeginIfDue();
    if (HasPass() || IsTooLateForPass())
    {
        passesForLater += 1;
        return;
    }
    OpenGoldenDoors();
    if (Phase() == SeasonPhase::Owing)
        LogHelper::SendCustomLog("BuyPremiumPassOnEnd", {Ladder().ShownStepAt(Keys()), PlayerInfo::HighestClearedLevelIndex()});
}

void PassEvent::TakeOverPasses(const DataSync::TwoSaves::GivenUp& givenUp)
{
    const auto season = Season.Current();
    const bool wasOpen = season && HasFlag(givenUp.save.TextOf(seasonFlags.Key), season->index, PassBought);
    const int bought = int(std::ranges::count(givenUp.purchases, ShopItemId, &PaidPurchase::item));
    // With 3 bought, 1 waiting and the current season open in the save given up, min(3, 1 + 1) = 2
    // come over. If the season has no pass here, one of them opens it and 1 stays; otherwise both
    // wait. Gifts beyond the number of purchases do not come over.
    passesForLater += std::min(bought, givenUp.save.NumberOf(passesForLater.Key) + int(wasOpen)); // the rest has opened earlier seasons
    if (!wasOpen || HasFlag(seasonFlags(), season->index, PassBought)) return;
    // Sets the flag without OpenGoldenDoors(), so that a pass which only moves between saves is
    // not logged as a new purchase.
    SetFlag(seasonFlags, season->index, PassBought);
    passesForLater = std::max(passesForLater() - 1, 0); // one that was a gift did not wait
}

// ---- from season to season

void PassEvent::BringOldSeason()
{
    constexpr int lastOfBefore = 11;
    static const ValueAt<int> seasonOfBefore{"SeasonPassLastSeasonIndex"};
    if (!OnlyOnce::IsOnlyOnce("MigrateOldSeasonPass")) return;
    // Takes over the old count only if no season has been begun here; otherwise a later season
    // would be set back to 11.
    if (seasonOfBefore() == lastOfBefore && Season.LastBegun() < 0) Season.Begin(lastOfBefore);
}

void PassEvent::BeginIfDue()
{
    // The phase is read again afterwards, so a season begun here can use a waiting pass at once.
    // At most one pass is spent, since HasPass() then stops the next call.
    if (Phase() == SeasonPhase::MayBegin) Season.Begin();
    if (Phase() != SeasonPhase::Running || passesForLater() < 1 || HasPass()) return; // one may have come with another phone's save
    passesForLater += -1;
    OpenGoldenDoors();
}

void PassEvent::Settle()
{
    if (Phase() != SeasonPhase::Owing) return;
    // Must precede Season.Settle(): Take pays nothing unless the season is running or owing.
    TakeAll();
    Season.Settle();
    StoreSystem::onShopItemStatusChanged(""); // the shop may be open, and sells no pass now
}

Task<> PassEvent::ShowDuePopups()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    // Remembered now, because Settle() closes the season and the side bar still has to be redrawn
    // for it further down.
    const bool isOver = Phase() == SeasonPhase::Owing;
    if (isOver)
    {
        if (Count(Door::Ready) > 0) co_await PopupUtility::ShowByNameAsync("SeasonPassMainPopup");
        // Stands before the check for cancellation: whoever leaves the lobby during the popup
        // still gets his gifts, and only the showing is dropped.
        Settle();
        entered.ThrowIfCancelled();
    }
    co_await GainAnimateHelper::GainRewardsIfCan(Origin); // what he has left behind the doors, now or when they closed in a level
    if (isOver) co_await Extensions::SetMaxTime(SideBarController::RedrawAllAsync(), 1000);
    // Last, so that the old season is paid and shown before Record() turns to the new one.
    BeginIfDue();
}

bool PassEvent::HasNewsBelow() const { return IsLessonDue() || (IsInLobby() && HasPass() && !Record().HasSeenPass()); }

void PassEvent::BeginLessonIfDue()
{
    if (!IsLessonDue()) return;
    NoteStartLevel();
    // Saved when the lesson is about to open, not when it ends, so one that is broken off does not
    // come again. IsTeaching lives in memory only and passes the word to the popup.
    hadLesson = true;
    IsTeaching = true;
}

void PassEvent::OpenMainPopup() const
{
    // The inherited method is const, while beginning a season changes the event; hence the way
    // through Instance(). The season comes before the lesson, which is due only in a running one.
    Instance().BeginIfDue();
    Instance().BeginLessonIfDue();
    SeasonEvent::OpenMainPopup();
}

void PassEvent::OpenStartPopup() const { PopupUtility::ShowByNameAsync("SeasonPassTutorialPopup").Start(); }

// ---- for testers

void PassEvent::MoveTo(int door)
{
    // Clamped to the ladder's steps, so INT_MAX leads to the last one and not to the treasure.
    const int goal = Ladder().GoalBefore(std::clamp(door, 0, int(Ladder().steps.size()) - 1));
    if (goal < Keys())
    {
        // Going back sets the keys at once. Going forward earns them one by one, so they arrive in
        // the lobby's icon as won keys do, and needs a running season.
        PutOnTheWay(goal);
        MarkKeysAsSeen();
    }
    while (Keys() < goal && CanEarn()) EarnKey();
}

void PassEvent::ForgetGifts()
{
    Record().TakenGifts.Forget();
    Record().IsTreasureTaken.Forget();
}

void PassEvent::ForgetPass()
{
    SetFlag(seasonFlags, Season.LastBegun(), PassBought, false);
    // Forgotten too, or the golden doors would count as already seen when the pass is bought
    // again.
    Record().HasSeenPass.Forget();
}

void PassEvent::Pretend(int season, int keys, bool hasPass)
{
    Season.Pretend(season);
    Record().ShownKeys = keys;
    // The free bit of door 0, and nothing for the doors after it.
    Record().TakenGifts = "1";
    Record().HasSeenPass = hasPass;
    hadLesson = true;
    if (hasPass) SetFlag(seasonFlags, season, PassBought);
}

/// The parameters of this event are fixed: whether the pass was bought, the season, what happened on which track, the door that comes after
/// those he has seen open, and the levels of the first key and of now.
void PassEvent::Log(std::string_view action, const std::string& track) const
{
    // Goes by the shown keys, not by all that were won, so new keys do not move the door in the
    // log until the player has seen them. The start level is -1 until it is noted.
    LogHelper::SendCustomLog("seasonpass", {HasPass() ? 1 : 0, Season.LastBegun() + 1, std::string(action), track,
                                            Ladder().ShownStepAt(Record().ShownKeys()) + 1, Record().StartUserLevel(),
                                            PlayerInfo::HighestClearedLevelIndex()});
}

// ---- where it takes part

namespace
{

// Must stay above the entries: statics of one file are constructed from top to bottom, and the
// entries call this object.
PassEvent seasonPass;
// Called for its effect: the saved values carry the season's number in their keys and do not exist
// until Record() has built them.
const DataSyncTarget declaresTheSeason([](SyncDataContainer&) { seasonPass.Record(); });
const ListEntry starts(Director::WithPlatform, Director::Late::SeasonPass, []
{
    seasonPass.BringOldSeason();
    // After BringOldSeason(), which may begin season 11 and so change which record is built.
    seasonPass.Record(); // the cloud save knows its values from here on
    // The lobby begins the season: by then the server has told the date, and no pass that was kept is lost to a wrong one.
});
const ListEntry earnsKeys(Custom::LevelRecords::Cleared, Custom::LevelRecords::Phase::Earns,
                          [](const Custom::GameEndResult&) { seasonPass.EarnKey(); });
const ListEntry opensGoldenDoors(StoreSystem::Bought, PassEvent::ShopItemId, [](auto&) { seasonPass.AddPass(); });
const ListEntry comesAlong(DataSync::TwoSaves::ComesAlong, 0,
                           [](const DataSync::TwoSaves::GivenUp& givenUp) { seasonPass.TakeOverPasses(givenUp); });
const ListEntry comesAsGift(KasbrinRewardHelper::Commands, "premium_pass", [](int) { seasonPass.AddPass(); });

/// Until the season is settled, or who is just buying the bank would get less than he pays for.
const ListEntry enlargesTheBank(PiggyBankData::IsLarge, 10, []
{
    // HasPass() speaks of the season begun last, whatever its phase; without this question an old
    // pass could keep the bank large.
    const SeasonPhase phase = seasonPass.Phase();
    return (phase == SeasonPhase::Running || phase == SeasonPhase::Owing) && seasonPass.HasPass();
});

/// A season can end while the lobby is open. Whoever is looking at its doors takes his gifts there, and the rest flies in once he leaves.
Task<> TellOfTheEnd()
{
    // Waits until the player has closed his popups and no scene is loading; leaving the lobby ends
    // the wait.
    co_await Frame.Until([] { return PopupUtility::IsNoPopup() && !SwitchSceneManager::OnLoading; }, Lobby::WhileEntered());
    co_await seasonPass.ShowDuePopups();
}
const ListEntry tellsOfTheEnd(Lobby::NewHour, 10, []
{
    if (seasonPass.Phase() != SeasonPhase::Owing) return false;
    TellOfTheEnd().Start();
    return true;
});

/// That the first gift is near; for others, that a week and that a day are left.
class PassPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        constexpr double evening = 17;
        if (!seasonPass.IsInLobby()) co_return;
        // Before any door is wholly taken, one reminder for tomorrow at 17:00 replaces the two
        // about the end.
        if (seasonPass.Count(PassEvent::Door::Taken) == 0)
        {
            co_yield PushInfoFactory::Create(PushMessageKey::SeasonPassStart, PlayerPrefsHelper::Now().Date().AddDays(1).AddHours(evening));
            co_return;
        }
        // Takes the date and sets the hour anew, since February ends at 23:59:59 and not at 17:00.
        // For a season that ends on October 29 the reminders fall on the 22nd and the 28th, both
        // at 17:00.
        const DateTime lastEvening = seasonPass.Season.EndOf().Date().AddHours(evening);
        co_yield PushInfoFactory::Create(PushMessageKey::SeasonPassEndSoon1, lastEvening.AddDays(-7));
        co_yield PushInfoFactory::Create(PushMessageKey::SeasonPassEndSoon4, lastEvening.AddDays(-1));
    }
};
const GamePushes::Entry<PassPush> remindsOfGifts(GamePushes::Resting);

/// That is on, or the next.
Season SeasonForTesters()
{
    constexpr int days = 60;
    if (const std::optional<Season> current = seasonPass.Season.Current()) return *current;
    return seasonPass.Season.Dates.Of(seasonPass.Season.NextIndex(days)).value_or(Season());
}

const ListEntry cheats(CheatElements::All, CheatGroup::SeasonPass, []
{
    return std::vector{PanelRow::Info(
                           []
    {
        const Season season = SeasonForTesters();
        const int keys = seasonPass.Keys(), tier = seasonPass.Ladder().ShownStepAt(keys);
        // The fourth value is the progress within the current tier: all keys less those that the
        // tiers before it needed.
        return fmt::format("Season {} ({} - {})\nCurrent Tier : {}\nCurrent Mission : {}\nCached Mission : {}\nAccumulated Mission : {}",
                           season.index + 1, season.start.ToString("yy/MM/dd"), season.end.ToString("yy/MM/dd"), tier,
                           keys - seasonPass.Ladder().GoalBefore(tier), seasonPass.Record().NewKeys(), seasonPass.Record().ShownKeys());
    }),
                       PanelRow::Number("Earn keys",
                                        [](int count)
    {
        // Cleared first, so that the number typed in is the number of new keys and does not add to
        // earlier ones. The loop is bounded by the ladder's goal, and EarnKey stops when that is
        // reached.
        seasonPass.Record().NewKeys = 0;
        seasonPass.KeysToArrive = 0;
        for (int key = 0; key < std::min(count, seasonPass.Ladder().TotalGoal()); ++key) seasonPass.EarnKey();
    }),
                       PanelRow::Number("Go to tier", [](int tier) { seasonPass.MoveTo(tier); }),
                       PanelRow::Buttons({{"Last tier", [] { seasonPass.MoveTo(INT_MAX); }},
                                          {"Forget the keys", [] { seasonPass.MoveTo(0); }},
                                          {"Forget gifts", [] { seasonPass.ForgetGifts(); }},
                                          {"Forget the pass", [] { seasonPass.ForgetPass(); }},
                                          {"Show lesson and end again", []
    {
        seasonPass.ForgetLesson();
        seasonPass.Season.Reset(seasonPass.Season.LastBegun() + 1);
    }}})};
});

}
