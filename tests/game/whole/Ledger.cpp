/*
 * Keeps books of what the player owns, apart from the game, and holds them against the game's
 * stored counts. Expect notes a deal as due. Audit, called once a frame, takes the difference
 * between store and books, and Explain looks for deals whose goods add up to it exactly. Enter
 * books these, moves the timers on and may make further deals due; a difference without an
 * explanation throws. Open and OnStart carry the dues over a restart, and Open relies on the
 * stakes that the last Audit has noted.
 */
#include "tests/game/whole/Ledger.h"

#include "engine/core/Calendar.h"
#include "game/economy/daily_spin/DailySpinData.h"
#include "game/economy/shop/piggy_bank/PiggyBankData.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/events/daily_event/DailyEvent.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/PlayPageParam.h"
#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "game/Prelude.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/Stake.h"
#include "platform/store/Wallet.h"

using namespace Engine;
using Custom::DailyDiceQuest::DailyDiceQuestController;
using Q7NModule::HeartSystem::HeartSystemHelper, Q7NModule::HeartSystem::IHeartController;

namespace
{

// A deal that is due has 7200 audits to arrive before it is reported as missing.
constexpr int mostLives = 5, mostCards = 2, framesForADeal = 120 * 60;
// The order matters: Enter takes the unlimited time of booster i from Goods::FirstTime + 1 + i,
// right behind that of the lives.
constexpr std::array<std::string_view, 3> readyBoosterIds{"liner", "bomb", "rainbow"};
constexpr std::array<std::string_view, 5> playBoosterIds{"hammer", "honey_brush", "honey_stick", "minibomb", "magic_glove"};
const TimeSpan timeForALife = TimeSpan::FromMinutes(30), timeForACard = TimeSpan::FromHours(1);
const TimeSpan clockSlack = TimeSpan::FromSeconds(20); // the ledger hears of a killed game's last frame only at the next start

// The ledger's own clock. The game's timers run by PlayerPrefsHelper::Now(), which may differ, so
// times from the store are converted before they are compared.
DateTime LedgerTime() { return Calendar::TrueUtcNow(); }

/// With those that time has brought: in a save that comes from the other phone they are there only with the next tick of the clock.
int CountByNow(IHeartController& lives, TimeSpan timeForOne)
{
    const int count = lives.GetCurrentHeartCount();
    const TimeSpan overdue = PlayerPrefsHelper::Now() - lives.GetNextGainHeartTime();
    // Nothing grows while the count is full or unlimited, or before the next one is due.
    if (lives.IsFullHeart() || lives.IsInfinityTime() || overdue < TimeSpan()) return count;
    // One for the moment that has passed and one for each full span since. If a life was due 65
    // minutes ago, that is 1 + 65 / 30 = 3 more, up to the maximum.
    return std::min(count + 1 + int(overdue.Ticks() / timeForOne.Ticks()), lives.GetMaxHeartCount());
}

// What the game has now, in the ledger's columns. Ids without a store of their own are looked up
// in the wallet; so are the lives until their controller is initialized.
int StoredCountOf(std::string_view id)
{
    if (id == "level") return Custom::PlayerInfo::HighestClearedLevelIndex();
    if (id == "cup") return Cup().TotalStageClearCount();
    if (id == "extra_move")
        return WelcomeBackHelper::AdditionalMove() + (FreeMovesHelper::CanAddMoves() ? FreeMovesHelper::AddedMoveCount : 0);
    if (id == "magic_card") return CountByNow(DailyEventLifeController::Instance(), timeForACard);
    if (id == "heart" && HeartSystemHelper::IsInitialized()) return CountByNow(*HeartSystemHelper::Controller, timeForALife);
    // Counts as 1 while a won show waits for its coins, otherwise 0.
    if (id == "unpaid_show")
        return PlayerPrefsHelper::HasKey("GameSave_UnpaidBonusCoin") &&
               PlayerPrefsHelper::GetInt("GameSave_UnpaidBonusMode") == int(Custom::LevelPlayMode::DailyEvent);
    if (id == "wand") return DailyEvent::Instance().MagicWandCount();
    if (id == "key") return PassEvent::Instance().Keys();
    if (id == "die") return DailyDiceQuestController::Instance().Dices.MyDiceCount();
    // Pending coins count at once, so the ledger sees them when they are earned. The cap hides
    // what lies above the bank's size, which is why a larger bank can bring coins to light.
    if (id == "piggy_bank") return std::min(PiggyBankData::CoinCount() + PiggyBankData::PendingCoinCount(), PiggyBankData::MaxCoinCount());
    return Q7NPlatform::Store::Wallet::GetItemCount(id);
}

Goods StakedGoods()
{
    Goods staked;
    for (const RewardInfo& spent : GameSave::Stake::Open())
    {
        // Both spellings of added moves go into one column, and the stake of an event life goes
        // into that of the cards.
        const bool isMove = spent.itemId.ends_with("_move") || spent.itemId.ends_with("_moves");
        const bool isCard = spent.itemId == DailyEventLifeController::StakeId;
        staked = staked + Goods(isMove ? "extra_move" : isCard ? "magic_card" : spent.itemId, spent.count);
    }
    return staked;
}

/// The end of an unlimited time, as the game has it.
DateTime StoredEndOf(size_t time)
{
    // In the order of the goods from Goods::FirstTime on, as the index counts from there.
    const std::string_view keys[] = {CustomHeartController::InfinityTimeKey, "TIMER_INFINITE_LINE", "TIMER_INFINITE_BOMB",
                                     "TIMER_INFINITE_RAINBOW"};
    if (!PlayerPrefsHelper::HasKey(keys[time])) return {};
    // Takes the time that is left by the game's clock and lays it onto the ledger's. A missing key
    // has given a date long past above, which counts as no time at all.
    return LedgerTime() + (PlayerPrefsHelper::GetDateTime(keys[time]) - PlayerPrefsHelper::Now());
}

/// All ways to take one each of so many different ones.
std::vector<Goods> Selections(std::span<const std::string_view> ids, int count)
{
    // One empty selection, not none: the loop below joins each id with these, and an empty list
    // would leave it without a result.
    if (count == 0) return {Goods()};
    std::vector<Goods> all;
    // The rest is taken from the ids behind the first one, so no set comes twice in another order.
    // Two of three ids give 3 selections, two of five give 10.
    for (size_t first = 0; first < ids.size(); ++first)
        for (const Goods& rest : Selections(ids.subspan(first + 1), count - 1)) all.push_back(Goods(ids[first], 1) + rest);
    return all;
}

std::vector<Goods> ChestsAfter(int level)
{
    // One booster of each sort makes 3 * 5 = 15 possible chests; two of each, from level 100 on,
    // make 3 * 10 = 30.
    const int ofEachSort = level >= 100 ? 2 : 1;
    std::vector<Goods> chests;
    for (const Goods& ready : Selections(readyBoosterIds, ofEachSort))
        for (const Goods& play : Selections(playBoosterIds, ofEachSort)) chests.push_back(Goods("coin", 300) + ready + play);
    return chests;
}

// A slot may hold several rewards; they are won together and so make one sum.
std::vector<Goods> SlotsOf(const DailySpinTable& wheel)
{
    std::vector<Goods> slots;
    for (const DailySpinRewardInfo& slot : wheel)
    {
        slots.emplace_back();
        for (const RewardInfo& reward : slot.rewardInfos) slots.back() = slots.back() + Goods(reward.itemId, reward.count);
    }
    return slots;
}

int CoinsForClearing(int level)
{
    const Custom::Difficulty difficulty = Custom::LevelDifficultyHelper::Instance().GetLevelDifficulty(level);
    return difficulty == Custom::Difficulty::SUPER_HARD ? 200 : difficulty == Custom::Difficulty::HARD ? 100 : 20;
}

}

// ---- goods

size_t Goods::IndexOf(std::string_view id)
{
    // An unknown id throws, so that goods the ledger has no column for cannot slip by uncounted.
    const auto found = std::ranges::find(Ids, id);
    if (found == Ids.end()) throw std::invalid_argument(fmt::format("the ledger has no column for '{}'", id));
    return size_t(found - Ids.begin());
}

Goods operator+(Goods a, const Goods& b)
{
    std::ranges::transform(a.counts, b.counts, a.counts.begin(), std::plus());
    return a;
}

Goods operator-(Goods a, const Goods& b)
{
    std::ranges::transform(a.counts, b.counts, a.counts.begin(), std::minus());
    return a;
}

// Leaves out the zeros and always writes the sign, as in "+300 coin, -1 heart".
std::string Goods::ToString() const
{
    std::vector<std::string> parts;
    for (size_t i = 0; i < Ids.size(); ++i)
        if (counts[i] != 0) parts.push_back(fmt::format("{:+} {}", counts[i], Ids[i]));
    return parts.empty() ? "nothing" : fmt::format("{}", fmt::join(parts, ", "));
}

// ---- what the player knows

bool Ledger::WasToday(Deal deal) const { return entries[size_t(deal)].last.Date() == LedgerTime().Date(); }
// The id must be one of the unlimited times: for any other the subtraction would run below zero
// and miss the array.
bool Ledger::IsUnlimited(std::string_view timeId) const { return unlimitedUntil[Goods::IndexOf(timeId) - Goods::FirstTime] > LedgerTime(); }

bool Ledger::IsAboutToChange() const
{
    // From 20 seconds ago to a minute ahead: the slack covers what the game may already have done
    // and the books do not show yet.
    const auto isNear = [](DateTime moment) { return moment > LedgerTime() - clockSlack && moment < LedgerTime().AddMinutes(1); };
    return (owned["heart"] < mostLives && isNear(nextLife)) || std::ranges::any_of(unlimitedUntil, isNear);
}

void Ledger::Expect(Deal deal, const Goods& certain, bool isOptional)
{
    // What events pay in one frame is one deal: a season's end can open thirty doors at once.
    for (Due& due : std::span(dues.data(), deal == Deal::EventPrize ? dueCount : 0))
        if (due.deal == deal && due.isOptional == isOptional && due.framesLeft == framesForADeal)
            return void(due.certain = due.certain + certain);
    // Throws when the list is full, so a due cannot be lost unnoticed.
    dues.at(dueCount++) = {deal, certain, isOptional, framesForADeal};
}

bool Ledger::IsDue(Deal deal) const { return std::ranges::find(Dues(), deal, &Due::deal) != Dues().end(); }
// True also when nothing is due; optional deals may stay away.
bool Ledger::IsSettled() const { return std::ranges::all_of(Dues(), &Due::isOptional); }
void Ledger::ForgetOptional() { Forget(&Due::isOptional); }

void Ledger::Forget(const std::function<bool(const Due&)>& which)
{
    // Moves the remaining dues together in their order and shortens the count. What lies behind
    // dueCount is no longer read as due.
    dueCount = size_t(std::remove_if(dues.begin(), dues.begin() + dueCount, which) - dues.begin());
}

// The coins shown are a lower bound for the payment, and Draws starts its search there. The
// highest one seen holds until the next win.
void Ledger::SawWinCoins(int count) { leastWinCoins = std::max(leastWinCoins, count); }

// Goods may be shown once their deal is booked and no longer due. They are compared with what was
// drawn, without the certain part and without the piggy bank's share.
void Ledger::Saw(Deal deal, const Goods& shown) const
{
    EXPECT_FALSE(IsDue(deal)) << NameOf(deal) << " is shown, and not yet his: a kill would take it";
    EXPECT_EQ(shown.ToString(), entries[size_t(deal)].lastDrawn.ToString()) << NameOf(deal) << " shows other goods than it gave";
}

// ---- the rules

/// What a deal may bring now, beside what is certain of it.
std::vector<Goods> Ledger::Draws(Deal deal) const
{
    // Capped by the room that is left: with 4 lives a refill brings 1, with 5 it brings none.
    const auto lives = [this](int count) { return Goods("heart", std::min(count, mostLives - owned["heart"])); };
    // The first life at nextLife and another for each full 30 minutes after it. The division cuts
    // towards zero, so a moment just before nextLife still gives 1, which lets a life come a
    // little early.
    const auto grownBy = [&](DateTime moment) { return lives(1 + int((moment - nextLife).Ticks() / timeForALife.Ticks())); };
    const auto savedOf = [this](int coins)
    {
        const int room = PiggyBankData::MaxCoinCount() - owned["piggy_bank"];
        // Eight coins go into the bank for each one won, so 20 bring 160, as far as there is room.
        // Below the unlock level it gets nothing.
        return owned["level"] >= PiggyBankData::UnlockLevel ? std::min(8 * coins, room) : 0;
    };
    std::vector<Goods> draws;
    switch (deal)
    {
    case Deal::Win:
    case Deal::CupWin:
    case Deal::LifeByVideo: return {lives(1)};
    case Deal::Refill: return {lives(mostLives)};
    // Reckoned at both ends of the slack; the two differ when the boundary of a further life lies
    // between them.
    case Deal::LifeByTime: return {grownBy(LedgerTime() - clockSlack), grownBy(LedgerTime() + clockSlack)};
    case Deal::Chest: return ChestsAfter(owned["level"]);
    case Deal::BoosterByVideo: return Selections(readyBoosterIds, 1);
    case Deal::FreeSpin:
        return SlotsOf(DailySpinDataContainer::Load().*
                       (owned["coin"] > 900 ? &DailySpinDataContainer::freeInfosForRich : &DailySpinDataContainer::freeInfos));
    case Deal::VideoSpin:
    case Deal::CoinSpin: return SlotsOf(DailySpinDataContainer::Load().bonusInfos);
    case Deal::WinCoins:
    case Deal::CupCoins: // which level of the map it was is not told
        // The amount is not known, so each one up to 999 is a candidate, tied to the savings that
        // belong to it. For a super hard level that makes 800 draws, from 200 to 999.
        for (int coins = std::max(leastWinCoins, deal == Deal::WinCoins ? CoinsForClearing(owned["level"]) : 20); coins <= 999; ++coins)
            draws.push_back(Goods("coin", coins) + Goods("piggy_bank", savedOf(coins)));
        return draws;
    case Deal::MovesAdded: return {Goods("extra_move", -FreeMovesHelper::AddedMoveCount), Goods("extra_move", -5)};
    case Deal::Egg:
        draws = Selections(playBoosterIds, 1);
        for (const std::string_view id : {"line_infinity", "bomb_infinity", "rainbow_infinity"}) draws.emplace_back(id, 15);
        return draws;
    case Deal::BoosterLesson:
        draws.emplace_back();
        // A single draw: one of each booster that he has run out of, and none of the others.
        for (const std::string_view id : readyBoosterIds) draws[0] = draws[0] + Goods(id, owned[id] == 0);
        return draws;
    case Deal::Key: return {Goods("key", 1)};
    case Deal::NewSeason: return {Goods("key", -owned["key"])};
    case Deal::ShowWin: // brings the card back, if there is room for it; the third of a day a wand, and the tenth wand begins a new set
        for (const int wands : {0, owned["wand"] == 9 ? -9 : 1})
            draws.push_back(Goods("magic_card", owned["magic_card"] < mostCards) + Goods("wand", wands));
        return draws;
    case Deal::ShowCoins:
        for (int coins = 20; coins <= 999; ++coins) draws.emplace_back("coin", coins);
        return draws;
    case Deal::BankResized:
        // In a smaller bank the coins above its size are lost: 500 in a bank of 400 gives -100. If
        // all fit, the change is 0.
        if (PiggyBankData::MaxCoinCount() < bankSize)
            return {Goods("piggy_bank", std::min(PiggyBankData::MaxCoinCount() - owned["piggy_bank"], 0))};
        // A larger bank may show coins that the cap had hidden, at most as many as it has grown
        // by.
        for (int hidden = 1; hidden <= PiggyBankData::MaxCoinCount() - bankSize; ++hidden) draws.emplace_back("piggy_bank", hidden);
        return draws;
    case Deal::DiceFound:
        if (Count(Deal::DiceFound) == 0) draws.emplace_back("die", 1);
        for (const int dice : DailyDiceQuestController::RewardDiceCountList) draws.emplace_back("die", dice);
        return draws;
    case Deal::DiceExchanged: // with those of quests that are done and were not looked at
        // The coins may pay for more dice than are in the books, while the column of dice falls by
        // those it has.
        for (int dice = owned["die"]; dice <= owned["die"] + Custom::DailyDiceQuest::Dice::TotalObtainableCount; ++dice)
            draws.push_back(Goods("coin", DailyDiceQuestController::CoinPerRemainDiceTo * dice) - Goods("die", owned["die"]));
        return draws;
    case Deal::CardByTime: return {Goods("magic_card", 1), Goods("magic_card", 2)};
    // One empty draw, so that the deal consists of its certain part. An empty list would keep
    // Explain from ever using it.
    default: return {Goods()};
    }
}

/// Also what it makes due.
void Ledger::Enter(const Due& due, const Goods& drawn)
{
    const Goods change = due.certain + drawn;
    if (std::getenv("STORY")) fmt::print(stderr, "    {}: {}\n", NameOf(due.deal), change.ToString());
    // The exchange lets the first equal due go and keeps the others. The flag is captured by
    // reference, so copies of the predicate share it.
    bool isFound = false; // the same may be due twice
    Forget([&](const Due& each) { return each == due && !std::exchange(isFound, true); });

    if (due.deal == Deal::VideoSpin || due.deal == Deal::CoinSpin) bonusSpins = BonusSpinsToday() + 1;
    // Moves on by as many spans as lives have come, so the time already run towards the next one
    // is kept: two lives move it by an hour.
    if (due.deal == Deal::LifeByTime) nextLife = nextLife + TimeSpan(timeForALife.Ticks() * change["heart"]);
    // The clock for cards starts when the first one leaves a full stock. This asks for the count
    // before the deal, so it has to stand above the line that changes owned; the same holds for
    // the lives below.
    if (due.deal == Deal::ShowStart && owned["magic_card"] == mostCards) nextCard = LedgerTime() + timeForACard;
    if (due.deal == Deal::CardByTime) nextCard = nextCard + TimeSpan(timeForACard.Ticks() * change["magic_card"]);
    if (due.deal == Deal::LevelStart && owned["heart"] == mostLives) nextLife = LedgerTime() + timeForALife;
    for (size_t i = 0; i < unlimitedUntil.size(); ++i)
        if (change.counts[Goods::FirstTime + i] > 0) unlimitedUntil[i] = StoredEndOf(i);
    owned = owned + change;
    Entry& entry = entries[size_t(due.deal)];
    // The bank's share is taken out of what was drawn, as Saw compares this with the goods on the
    // screen.
    entry = {entry.count + 1, LedgerTime(), entry.sum + change, drawn - Goods("piggy_bank", drawn["piggy_bank"])};

    if (change["heart_infinity"] > 0) // also for the level that he has just asked for
        Forget([](const Due& each) { return each.deal == Deal::LevelStart; });
    if (due.deal == Deal::Continue) movesPaidFor = 5;
    // What was drawn is negative here, so -5 makes movesAdded grow by 5.
    if (due.deal == Deal::MovesAdded) movesAdded -= drawn["extra_move"];
    if (due.deal == Deal::GivenBack) movesAdded = 0;
    // A booster from a video goes straight into the level, so its use is due at once, unless it is
    // unlimited at the time.
    if (due.deal == Deal::BoosterByVideo)
        for (size_t i = 0; i < readyBoosterIds.size(); ++i)
            if (drawn[readyBoosterIds[i]] > 0 && !IsUnlimited(Goods::Ids[Goods::FirstTime + 1 + i]))
                Expect(Deal::BoosterUsed, Goods() - drawn);
    const bool isShow = due.deal == Deal::ShowWin;
    if (!isShow && due.deal != Deal::Win && due.deal != Deal::CupWin) return;
    movesPaidFor = movesAdded = leastWinCoins = 0; // a booster may have won it
    // Takes back the mark that the won show has set, so the pair adds up to 0 in that column.
    if (isShow) return Expect(Deal::ShowCoins, {"unpaid_show", -1});
    Expect(due.deal == Deal::Win ? Deal::WinCoins : Deal::CupCoins);
    // The level is in owned by now, so this asks whether the one just cleared is the last of its
    // episode.
    if (due.deal == Deal::Win && LevelEpisodeData::GetDrawInfo(owned["level"]).LastLevel() == owned["level"]) Expect(Deal::Chest);
}

// ---- the audit

Goods Ledger::Change() const
{
    Goods change;
    for (size_t i = 0; i < Goods::FirstTime; ++i) change.counts[i] = StoredCountOf(Goods::Ids[i]) - owned.counts[i];
    for (size_t i = 0; i < unlimitedUntil.size(); ++i)
    {
        // Both ends are raised to now, so a time that has run out counts as 0. If the old end is
        // past and the new one is 15 minutes ahead, 15 were added; rounding swallows the seconds
        // between the two readings of the clock.
        const TimeSpan added = std::max(StoredEndOf(i), LedgerTime()) - std::max(unlimitedUntil[i], LedgerTime());
        change.counts[Goods::FirstTime + i] = int(std::lround(added.TotalMinutes()));
    }
    return change;
}

// Each candidate is either left out or used with one of its draws, and what remains must be met by
// those behind it. Leaving out is tried first, so later candidates are preferred. The match is
// filled on the way back, the last candidate first, and stays untouched when the search fails. The
// work multiplies with each list of draws, so candidates should be added with care.
bool Ledger::Explain(const Goods& change, std::span<const Due> candidates, Match& match) const
{
    if (change == Goods()) return true;
    if (candidates.empty()) return false;
    if (Explain(change, candidates.subspan(1), match)) return true;
    for (const Goods& drawn : Draws(candidates[0].deal))
        if (Explain(change - candidates[0].certain - drawn, candidates.subspan(1), match))
            return match.emplace_back(candidates[0], drawn), true;
    return false;
}

// Returns whether anything was booked. It has to run once a frame, as each call takes one frame
// from the time of every due.
bool Ledger::Audit()
{
    // Lives that fall due while they are unlimited come afterwards.
    if (owned["heart"] == mostLives || LedgerTime() + clockSlack < std::max(nextLife, unlimitedUntil[0]))
        Forget([](const Due& due) { return due.deal == Deal::LifeByTime; });
    else if (!IsDue(Deal::LifeByTime)) Expect(Deal::LifeByTime);
    // The count goes on below zero, so a missing deal is reported once and not in each frame
    // after.
    for (Due& due : std::span(dues.data(), dueCount))
        if (--due.framesLeft == 0 && !due.isOptional) ADD_FAILURE() << NameOf(due.deal) << " does not come: " << due.certain.ToString();

    // Noted in quiet frames too, before the early return, so that Open can tell what the last
    // audit before a kill has seen.
    staked = StakedGoods();
    const Goods change = Change();
    const bool isBankResized = PiggyBankData::MaxCoinCount() != bankSize;
    // Nothing to explain, but the size of the bank is still noted, or a change of it would stay a
    // candidate for good.
    if (change == Goods()) return bankSize = PiggyBankData::MaxCoinCount(), false;
    std::vector<Due> candidates(Dues().begin(), Dues().end());
    candidates.push_back({Deal::Win, Goods("level", 1)}); // any move may be the last
    if (change["cup"] > 0) candidates.push_back({Deal::CupWin, Goods("cup", 1)});
    if (change["key"] != 0) candidates.push_back({change["key"] == 1 ? Deal::Key : Deal::NewSeason});
    // A key can be won in the very frame in which the season ends: with 5 keys before and 1 after,
    // the change is -4, that is -5 for the new season and 1 for the key.
    if (change["key"] < 0 && change["level"] > 0) candidates.push_back({Deal::Key});
    if (change["unpaid_show"] > 0) candidates.push_back({Deal::ShowWin, Goods("unpaid_show", 1)});
    if (owned["magic_card"] < mostCards && LedgerTime() + clockSlack >= nextCard) candidates.push_back({Deal::CardByTime});
    if (owned["level"] == 6 && Count(Deal::BoosterLesson) == 0) candidates.push_back({Deal::BoosterLesson});
    if (isBankResized) candidates.push_back({Deal::BankResized});
    if (change["die"] > 0) candidates.push_back({Deal::DiceFound});
    if (change["die"] < 0 && change["coin"] > 0) candidates.push_back({Deal::DiceExchanged});
    // Twice, because the free moves and five others may be added in the same frame.
    if (owned["extra_move"] > 0) candidates.insert(candidates.end(), 2, {Deal::MovesAdded});
    Match match;
    // Thrown before anything is entered, so the books stay as they were and show the state before
    // the change.
    if (!Explain(change, candidates, match)) throw std::runtime_error(fmt::format("nothing accounts for {}", change.ToString()));
    for (const auto& [due, drawn] : match) Enter(due, drawn);
    // Not earlier, since Draws measures the new size against the old one.
    bankSize = PiggyBankData::MaxCoinCount();
    return true;
}

/// What was spent in the very frame of the kill is not in the books yet, and may come back before it gets there.
void Ledger::Open()
{
    const Goods open = StakedGoods();
    if (open == Goods()) return;
    Forget([](const Due& due) { return due.deal == Deal::GivenBack; }); // the last start was killed before it came to that
    const bool mayBeFull = open["magic_card"] > 0; // an hour brings another one, and more than two are not kept
    // Certain to come back only if the last audit saw the same stakes and no card is among them;
    // otherwise it is noted as optional.
    Expect(Deal::GivenBack, open, open != staked || mayBeFull);
}

void Ledger::OnStart(int paidOrders)
{
    Forget([&](const Due& due)
    {
        // With as many paid orders as booked purchases none is outstanding. If the numbers differ,
        // the goods are still owed and the due stays.
        if (due.deal == Deal::Purchase) return paidOrders == Count(Deal::Purchase);
        constexpr Deal owed[] = {Deal::WinCoins,  Deal::CupCoins,   Deal::ShowCoins,   Deal::Chest,       Deal::WelcomeBack,
                                 Deal::GivenBack, Deal::EventPrize, Deal::MiniGameWin, Deal::BroughtAlong};
        // Whatever is not in the list ended with the killed game and is forgotten.
        return std::ranges::find(owed, due.deal) == std::end(owed);
    });
    // One less than a fresh due has, so Expect does not add new prizes to an old due. It also
    // gives those that stay nearly the full time again.
    for (Due& due : dues) due.framesLeft = framesForADeal - 1; // none is of the frame to come
}

void Ledger::TakeUpTheOtherPhone(const Goods& unheardOf)
{
    // The two change places: what had been left on the other phone becomes due here, and what that
    // phone has not heard of leaves the books until the next change.
    const Goods waiting = std::exchange(onTheOtherPhone, unheardOf);
    if (unheardOf != Goods()) Enter({Deal::LeftOnAPhone, Goods() - unheardOf}, {});
    if (waiting != Goods()) Expect(Deal::BroughtAlong, waiting);
}

std::string Ledger::Statement() const
{
    std::string text;
    for (size_t i = 0; i < entries.size(); ++i)
        text += fmt::format("{:>5} {:<15} {}\n", entries[i].count, NameOf(Deal(i)), entries[i].sum.ToString());
    // The width of 21 is that of the two columns above, 5 + 1 + 15, so the goods stand in one
    // line.
    return text + fmt::format("{:<21} {}\n", "He has", owned.ToString());
}

std::string Ledger::ListOfDues() const
{
    // Starts with a blank because it follows a heading on the same line, while each due begins a
    // line of its own.
    std::string list = dueCount == 0 ? " nothing" : "";
    for (const Due& due : Dues())
        list += fmt::format("\n    {}{}: {}", due.isOptional ? "perhaps " : "", NameOf(due.deal), due.certain.ToString());
    return list;
}
