#pragma once

#include "engine/core/DateTime.h"

#include <array>
#include <string>
#include <vector>

/// So many of each thing that a player can have: coins, lives, boosters, moves that wait for his next level, coins in the piggy bank and
/// on their way there, cards and wands of the magic show and wins there whose coins are still to come, keys of the season's pass, the day's
/// dice, minutes in which something is unlimited, and cleared levels, of the map and of the cup.
struct Goods
{
    static constexpr std::array<std::string_view, 24> Ids{
        "level",       "cup",        "coin",       "heart", "hammer",         "honey_brush",   "honey_stick",     "minibomb",
        "magic_glove", "extra_move", "piggy_bank", "liner", "bomb",           "rainbow",       "continue_ticket", "magic_card",
        "unpaid_show", "wand",       "key",        "die",   "heart_infinity", "line_infinity", "bomb_infinity",   "rainbow_infinity"};
    static constexpr size_t FirstTime = 20;

    Goods() = default;
    Goods(std::string_view id, int count) { counts[IndexOf(id)] = count; }

    static size_t IndexOf(std::string_view id);
    int operator[](std::string_view id) const { return counts[IndexOf(id)]; }
    friend Goods operator+(Goods a, const Goods& b);
    friend Goods operator-(Goods a, const Goods& b);
    bool operator==(const Goods&) const = default;
    std::string ToString() const;

    std::array<int, Ids.size()> counts{};
};

/// Why a player's goods change.
NAMED_ENUM(Deal, LevelStart, Win, WinCoins, Chest, LifeByTime, LifeByVideo, Refill, Continue, BoosterLesson, BoosterByVideo, BoosterBought,
           BoosterUsed, Egg, FreeSpin, VideoSpin, CoinSpin, WelcomeBack,
           MovesAdded, // to a level, from those that waited for it
           Purchase, EventPrize,
           Amends, // for videos that would not play
           FreeMoves, // for a video, after many losses
           GivenBack, // what he had put into a level that the program did not live to save
           Key, // with a win, while a season is on
           NewSeason, // whose keys begin anew
           ShowStart, // of a level of the magic show
           ShowWin, ShowCoins, MiniGameWin,
           BankResized, // when the season's pass begins or ends
           DiceFound, // one on the first visit, the others for the day's quests
           DieThrown,
           DiceExchanged, // what is left of a day
           LeftOnAPhone, // bought when no upload went out
           BroughtAlong, // that, with the next choice between the saves of his two phones
           CupWin, CupCoins, CardByTime)

/// What a player ought to have, by the rules and by what the screens have shown him. A deal is due when he has tapped for it or the
/// rules owe it. All that a frame changes in his goods must be whole deals that are due, and each of those must come, once. So it is
/// across a kill, which is why a ledger is plain bytes.
class Ledger
{
public:
    const Goods& Owned() const { return owned; }
    int Count(Deal deal) const { return entries[size_t(deal)].count; }
    bool WasToday(Deal deal) const;
    int BonusSpinsToday() const { return WasToday(Deal::VideoSpin) || WasToday(Deal::CoinSpin) ? bonusSpins : 0; }
    bool IsUnlimited(std::string_view timeId) const;
    /// A life is about to grow, or an unlimited time to end: what a level would cost cannot be told.
    bool IsAboutToChange() const;

    /// What is certain of it; what chance adds is known from the rules. An optional one need not come.
    void Expect(Deal deal, const Goods& certain = {}, bool isOptional = false);
    bool IsDue(Deal deal) const;
    bool IsSettled() const;
    void ForgetOptional();

    /// The counter of a won level has got so far.
    void SawWinCoins(int count);
    /// A screen shows what chance has given in the last deal of this kind, which must be his by now.
    void Saw(Deal deal, const Goods& shown) const;

    /// After each frame. Fails the test where the game's goods differ from the ledger's by anything but deals that are due, or one of
    /// those does not come. True when it has entered something.
    bool Audit();
    /// Before the first frame of a start.
    void Open();
    /// After the first audit of a start: taps that the game did not live to act on are void, what it owes is not.
    void OnStart(int paidOrders);
    /// What he has bought and the cloud has not heard of stays on the phone that he puts down, and comes along when he takes that up again.
    void TakeUpTheOtherPhone(const Goods& unheardOf);

    std::string Statement() const;
    std::string ListOfDues() const;

    // Until he makes the first of them:
    int movesPaidFor = 0; // with a continue
    int movesAdded = 0; // to those that the level has

private:
    struct Due
    {
        Deal deal;
        Goods certain;
        bool isOptional;
        int framesLeft;

        bool operator==(const Due&) const = default;
    };
    struct Entry
    {
        int count = 0;
        Engine::DateTime last;
        Goods sum, lastDrawn;
    };
    using Match = std::vector<std::pair<Due, Goods>>;

    Goods Change() const;
    std::vector<Goods> Draws(Deal deal) const;
    bool Explain(const Goods& change, std::span<const Due> candidates, Match& match) const;
    void Enter(const Due& due, const Goods& drawn);
    void Forget(const std::function<bool(const Due&)>& which);
    std::span<const Due> Dues() const { return {dues.data(), dueCount}; }

    Goods owned = Goods("coin", 1000) + Goods("heart", 5) + Goods("magic_card", 2);
    std::array<Engine::DateTime, Goods::Ids.size() - Goods::FirstTime> unlimitedUntil{};
    Goods onTheOtherPhone;
    Engine::DateTime nextLife, nextCard;
    int bonusSpins = 0, leastWinCoins = 0;
    Goods staked;
    int bankSize = 4000;
    std::array<Due, 16> dues{};
    size_t dueCount = 0;
    std::array<Entry, size_t(Deal::CardByTime) + 1> entries{};
};
