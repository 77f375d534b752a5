/*
 * Runs a daily event in which quests give dice, and throws move a token towards a chest. Each day
 * is a season: entering the lobby tries to begin it, which fills the board, and DrawQuests chooses
 * the quests and their difficulty. Claimed quests add dice, and OnRollDice spends them and moves
 * the token on the board. When the day is over, leftover dice and unclaimed quests are turned into
 * coins before the next one begins. The entry steps and the icon lead to the same Show methods,
 * which check for themselves whether they are due.
 */
#include "game/events/daily_dice_quest/DailyDiceQuest.h"

#include "foundation/utility/EnumerableExtension.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/events/common/SeasonEvent.h"
#include "game/events/daily_dice_quest/DiceIcon.h"
#include "game/events/daily_dice_quest/MainPopup.h"
#include "game/events/daily_dice_quest/SmallPopups.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/PageSpeedHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;
using Q7NModule::Utility::PickRandom, Q7NModule::Utility::PickRandomOrDefault, Q7NModule::Utility::Shuffle;

namespace Custom::DailyDiceQuest
{

static DailyDiceQuestController event;
static constexpr GainWhere origin{"DailyDiceQuest"};

static const ListEntry beginsTheDay(Lobby::AfterSetup, Lobby::Setup::Seasons, [] { event.TryResetAndLoadNewSeason(); });
static const EntryStep exchangesDice("DailyDiceQuestRemainingDice", {.First = EntryPhase::Owed + 50},
                                     [] { return event.ShowWhatIsLeft(); });
/// Also at midnight in the open lobby, or the next level would count for no quest.
static const EntryStep
    endsTheDay("DailyDiceQuestEnd",
               {.First = EntryPhase::Events + 90, .FromLevel = EntryPhase::Events + 50, .InPlace = EntryPhase::Events + 110},
               [] { return event.ShowEnd(); });
static const EntryStep teaches("DailyDiceQuestTutorial",
                               {.First = EntryPhase::Invitations + 110, .FromLevel = EntryPhase::Invitations + 110}, []() -> Task<>
{
    // The turn is asked for last, so none is used up when no tutorial is due.
    if (event.CanExposeTutorial() && Invitations::TakeTurn()) co_await event.ShowTutorial();
});

DailyDiceQuestController& DailyDiceQuestController::Instance() { return event; }

// Throws std::bad_cast if the assigned quest is of another kind.
DailyDiceQuestQuest& QuestOfToday(int order) { return dynamic_cast<DailyDiceQuestQuest&>(*event.AssignedAt(order)); }

// ---- each day is a season, whose number is its date: 20241021

static std::optional<Season> SeasonOf(DateTime day)
{
    if (day < DateTime(2024, 10, 21)) return std::nullopt;
    // The end is the midnight at which the next day's season starts, so the days join without a
    // gap.
    return Season{day.Year() * 10000 + day.Month() * 100 + day.Day(), day, day.AddDays(1)};
}

static Seasons Days()
{
    const auto of = [](int index) -> std::optional<Season>
    {
        // Takes the date apart again: 20241021 gives 2024, 10 and 21.
        const int year = index / 10000, month = index / 100 % 100, day = index % 100;
        // Numbers that are no date give no season, among them -1, whose year comes out as 0. The
        // length of the month is asked last, when year and month are known to be in range.
        if (year < 2024 || year > 9998 || month < 1 || month > 12 || day < 1 || day > DateTime::DaysInMonth(year, month))
            return std::nullopt;
        return SeasonOf(DateTime(year, month, day));
    };
    return {[](DateTime moment) { return SeasonOf(moment.Date()); }, of};
}

DailyDiceQuestController::DailyDiceQuestController() : QuestController("DailyDiceQuest", Days()), catalogue(MakeQuestCatalogue()) {}

// ---- how the player stands

bool DailyDiceQuestController::IsAvailableLevel() const { return PlayerInfo::HighestClearedLevelIndex() >= AvailableLevel; }

TimeSpan DailyDiceQuestController::RemainTime() const
{
    // Reckoned from the day that was begun, not from today, so it falls below zero if that day is
    // still activated after midnight.
    return IsActivated() ? Season.EndOf(Season.LastBegun()) - PlayerPrefsHelper::Now() : TimeSpan();
}

int DailyDiceQuestController::ClaimedQuestCount() const
{
    return int(std::ranges::count_if(Assigned(), [](const Ref<Quest>& quest) { return quest->IsClaimed(); }));
}

int DailyDiceQuestController::RemainDiceCount() const
{
    // Dice in hand, and those of quests that are done but not yet claimed. The loop stops at the
    // shorter of the two lists.
    int count = Dices.MyDiceCount();
    const std::vector<Ref<Quest>> quests = Assigned();
    for (size_t i = 0; i < std::min(quests.size(), RewardDiceCountList.size()); ++i)
        if (quests[i]->CanClaim()) count += RewardDiceCountList[i];
    return count;
}

bool DailyDiceQuestController::CanShowIcon() const { return IsActivated() ? !IsClearCurrentSeason() : IsAvailableDay(); }

// ---- the day's quests

static bool Has(const std::vector<int>& indexes, int index) { return std::ranges::find(indexes, index) != indexes.end(); }

/// How hard each of a day's quests is, from Sunday on.
static constexpr std::array<std::array<int, DailyDiceQuestController::TodayQuestsCount>, 7> weekDifficultyTable{
    {{2, 3, 4, 5, 6}, {1, 2, 2, 3, 3}, {1, 2, 2, 3, 3}, {1, 2, 3, 3, 4}, {1, 2, 3, 3, 4}, {2, 3, 3, 4, 5}, {2, 3, 4, 5, 6}}};

void DailyDiceQuestController::OnActivated()
{
    Board.FillForToday();
    Q7NLogger::Log("DailyDiceQuestController_TryResetAndLoadNewSeason_CanActivate : {0} and Activate {1} 새 시즌 활성화!", !IsActivated(),
                   Season.LastBegun());
}

/// Booster quests take turns. The others leave out two of yesterday's, and what the player cannot do in a day.
std::vector<int> DailyDiceQuestController::DrawQuests(const std::vector<int>& previous)
{
    const auto& difficulties = weekDifficultyTable[size_t(PlayerPrefsHelper::Now().DayOfWeek())];
    const auto quest = [&](int index) -> DailyDiceQuestQuest& { return dynamic_cast<DailyDiceQuestQuest&>(*catalogue.at(size_t(index))); };
    const auto isOfABooster = [&](int index) { return quest(index).IsOfABooster(); };
    // The quests are the same objects every day, so yesterday's state is cleared before some of
    // them start again.
    for (const Ref<Quest>& one : catalogue) one->Reset();

    std::vector<int> before = previous, others, boosters;
    // Numbers outside the catalogue are dropped here, or the lookups below would throw.
    std::erase_if(before, [&](int index) { return index < 0 || index >= int(catalogue.size()); });
    // Both lists come out in rising order, which upper_bound needs below.
    for (int index = 0; index < int(catalogue.size()); ++index) (isOfABooster(index) ? boosters : others).push_back(index);

    const auto lastBooster = std::ranges::find_if(before, isOfABooster);
    const auto next = lastBooster == before.end() ? boosters.begin() : std::ranges::upper_bound(boosters, *lastBooster);
    // The next booster quest after the last one, and from the end back to the first: with 10, 11
    // and 12, 11 is followed by 12, and 12 by 10. The catalogue must hold at least one.
    const int booster = next == boosters.end() ? boosters.front() : *next;

    std::vector<int> drawn;
    if (before.empty()) drawn = PickRandom(others, TodayQuestsCount - 1);
    else
    {
        std::vector<int> known = before;
        std::erase_if(known, [&](int index) { return quest(index).IsOfAMadeBooster(); });
        const std::vector<int> leftOut = known.empty() ? known : PickRandom(known, 2);
        std::ranges::copy_if(others, std::back_inserter(drawn), [&](int index) { return !Has(leftOut, index); });
        drawn.resize(std::min(drawn.size(), size_t(TodayQuestsCount - 1)));
    }
    drawn.push_back(booster);
    // The place decides both the difficulty and the number of dice paid. Unshuffled, the booster
    // quest, added last, would have the day's highest difficulty each time.
    drawn = Shuffle(drawn);

    for (size_t i = 0; i < drawn.size(); ++i)
    {
        // The table counts from 1, the quests from 0.
        const int difficulty = difficulties[i] - 1;
        if (!quest(drawn[i]).CanBeDone(difficulty))
        {
            // A quest that cannot be done at this difficulty gives way to a non-booster one that
            // can and is not drawn yet. It is written into the list at once, so later places
            // cannot pick it again. Where no such quest is left, the first choice stays.
            std::vector<int> instead = others;
            std::erase_if(instead, [&](int index) { return Has(drawn, index) || !quest(index).CanBeDone(difficulty); });
            if (!instead.empty()) drawn[i] = PickRandomOrDefault(instead);
        }
        quest(drawn[i]).OnStart(difficulty);
        Q7NLogger::Log("{0} : DailyDiceQuestController_DecideAssignQuests_{1} (questIndex -> {2}", i + 1, quest(drawn[i]).TypeName(),
                       drawn[i]);
    }
    Q7NLogger::Log("DailyDiceQuestController_TryResetAndLoadNewSeason_canStartToPlaySeason is true and Start!");
    return drawn;
}

void DailyDiceQuestController::Reset()
{
    Dices.Reset();
    Board.Reset();
    QuestController::Reset();
    Q7NLogger::Log("DailyDiceQuestController_TryResetAndLoadNewSeason_CanReset : {0} and Reset!", CanReset());
}

void DailyDiceQuestController::TryUpdateProgress(const QuestParameter& happened)
{
    // Nothing counts for the quests until the tutorial has been shown.
    if (HasShownTutorial()) QuestController::TryUpdateProgress(happened);
}

void DailyDiceQuestController::OnClaimQuest(int order)
{
    // Dice are handed out only after the claim has been accepted.
    if (!Claim(order)) return;
    Q7NLogger::Log("DailyDiceQuestController_OnClaimQuest_{0}_{1}", order, QuestOfToday(order).TypeName());
    Dices.OnGetDice(RewardDiceCountList.at(size_t(order)));
}

// ---- throws, and what is left

std::optional<Dice::Faces> DailyDiceQuestController::OnRollDice()
{
    if (!CanRollDice()) return std::nullopt;
    Q7NLogger::Log("DailyDiceQuestController_OnRollDice");
    // Needs the distance from before the move, so it has to come ahead of Move.
    const Dice::Faces faces = Dices.Throw(Board.DistanceToChest(), ClaimedQuestCount());
    // Faces 3 and 4 move the token 7 tiles. The goal tile acts within this call, so the upload
    // after it already holds the result of the throw, though nothing has been shown yet.
    Board.Move(faces[0] + faces[1]);
    DataSyncMediator::UpdateData(true); // at once, or another phone could throw the same die again
    return faces;
}

void DailyDiceQuestController::OnChangeRemainedDicesToCoin()
{
    // Reckoned before spend changes the quests and dice it is paid for.
    const int coins = RemainDiceToCoin();
    Q7NLogger::Log("DailyDiceQuestController_OnChangeRemainedDicesToCoin: {}", coins);
    // Marks the quests directly, because OnClaimQuest would hand out new dice for them.
    const auto spend = [this]
    {
        for (const Ref<Quest>& quest : Assigned())
            if (quest->CanClaim()) quest->IsClaimed = true;
        Dices.Reset();
    };
    // With nothing to pay, the rest is spent without a claim. If a claim is refused, the method
    // leaves here, and no new day is tried.
    if (coins == 0) spend();
    else if (!RewardManager::Claim({{RewardInfo::Coin(coins)}, std::string(Where), origin}, spend)) return;
    else SeasonEvent::Paid({RewardInfo::Coin(coins)});
    OnQuestProgressAdvanced();
    TryResetAndLoadNewSeason(); // the day may have waited only for this
}

// ---- the way from the lobby

Task<> DailyDiceQuestController::OnClickIcon()
{
    // The order matters: too low a level comes before all else, and a day that is over is closed
    // before a tutorial or the plain popup can open.
    if (!IsAvailableLevel()) co_await PopupUtility::ShowAsync<DailyDiceQuestLockPopup>();
    else if (CanExposeEndPopup()) co_await ShowEnd();
    else if (CanExposeTutorial()) co_await ShowTutorial(); // its invitation still waits for its turn
    else co_await ShowPopup(false);
}

Task<> DailyDiceQuestController::ShowPopup(bool isTutorial)
{
    const bool hasExchanged = co_await PopupUtility::ShowAsync<DailyDiceQuestMainPopup>(isTutorial);
    // A cleared season takes the icon away, as CanShowIcon tells, so the whole bar is redrawn;
    // otherwise the icon alone is enough.
    if (IsClearCurrentSeason()) SideBarController::RedrawAll();
    else if (const Ptr<DailyDiceQuestIcon> icon = SideBarController::GetIcon<DailyDiceQuestIcon>()) icon->RedrawAsync().Start();
    if (hasExchanged) co_await AnimCoinAfterRemainedDicePopup();
}

Task<> DailyDiceQuestController::AnimCoinAfterRemainedDicePopup()
{
    Q7NLogger::Log("DailyDiceQuestController_AnimCoinAfterRemainedDicePopup");
    // Both objects last to the end of the coroutine, so the lock and the hurry cover the whole
    // coin animation and end even if it throws.
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    co_await GainAnimateHelper::GainRewardsIfCan(origin);
}

Task<> DailyDiceQuestController::ShowWhatIsLeft()
{
    if (!CanExposeRemainingDicePopup()) co_return;
    co_await PopupUtility::ShowAsync<DailyDiceQuestRemainingDicePopup>();
    SideBarController::RedrawAll(); // the new day may have begun with it
    co_await AnimCoinAfterRemainedDicePopup();
}

Task<> DailyDiceQuestController::ShowEnd()
{
    if (!CanExposeEndPopup()) co_return;
    co_await ShowPopup(false);
    // Only after the popup has closed, so that it still shows the day that ended and lets the
    // player settle what is left.
    TryResetAndLoadNewSeason();
    SideBarController::RedrawAll();
    DataSyncMediator::UpdateData(true);
}

Task<> DailyDiceQuestController::ShowTutorial()
{
    if (!CanExposeTutorial()) co_return;
    // The flag and the free die are stored and uploaded before the popup opens, so a tutorial
    // broken off is not paid again. From here on quests count progress.
    HasShownTutorial = true;
    Dices.OnGetDice(1);
    DataSyncMediator::UpdateData(true);
    co_await ShowPopup(true);
}

// ---- for testers

void DailyDiceQuestController::ForceReset()
{
    Reset();
    // Tried at once, so that the tester need not enter the lobby again to get a new day.
    TryResetAndLoadNewSeason();
    OnQuestProgressAdvanced();
}

void DailyDiceQuestController::ForceResetAll()
{
    // Cleared first, so the day that ForceReset begins already counts as one before the tutorial.
    HasShownTutorial = false;
    ForceReset();
}

}
