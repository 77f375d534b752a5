#pragma once

#include "tests/game/whole/Ledger.h"
#include "tests/GameTest.h"

#include <random>

/// How long a life is. In the middle of it the player stays away for a week and more.
struct Lifetime
{
    static constexpr int DaysAway = 8;
    int levels, days;
    bool isOnTwoPhones = false; // in turn, from the day on which he signs in

    int LastDayBeforeTheBreak() const { return (days - DaysAway) / 3; }
    int LevelsBy(int day) const { return levels * (day + 1 - (day > LastDayBeforeTheBreak() ? DaysAway : 0)) / (days - DaysAway); }
};

/// All that a player remembers from one start of the game to the next.
struct Diary
{
    Ledger ledger;
    int day = 0;
    Engine::DateTime backAt = Ground::StartTime(); // from his last rest, also if the game is killed meanwhile
    bool isSignedIn = false, isOver = false;
    int phonesTakenUp = 0; // since the first
    int losses = 0, lossesInARow = 0, videoContinues = 0, offersSeen = 0;
    int contests = 0; // races and rushes that he has joined
    bool hasTeam = false;
    std::array<int, 2> miniGames{}; // so many of each was he offered, and played
    long frames = 0;
    double heapGrowthPerLevel = 0; // bytes, in the last run
};

/// Keeps a diary where the test and its games all see it, and whole whenever one of those is killed.
class SharedDiary
{
public:
    SharedDiary();
    SharedDiary(const SharedDiary&) = delete;
    ~SharedDiary();

    const Diary& Read() const { return pages->diaries[pages->valid]; }
    void Write(const Diary& diary);

private:
    struct Pages
    {
        Diary diaries[2];
        std::atomic<int> valid;
    };
    Pages* pages;
};

/// Somebody who plays the game with a finger, during one run of it. He looks at what is in front and does what suits it, so he gets on
/// from wherever the game starts. Before a tap that costs or brings something he tells his ledger.
class Player : GameTest
{
public:
    Player(Lifetime lifetime, SharedDiary& shared, unsigned seed) : lifetime(lifetime), shared(shared), diary(shared.Read()), dice(seed) {}

    /// Until he closes the game.
    void Live();

    /// Is told after each frame whether the player has just tapped for a deal, or got one.
    std::function<void(bool isDealing)> afterEachFrame;

private:
    void TestBody() override {}

    void Watch();
    void Expect(Deal deal, const Goods& certain = {}, bool isOptional = false);
    bool OneIn(unsigned cases) { return dice() % cases == 0; }
    int Own(std::string_view id) const { return diary.ledger.Owned()[id]; }
    int Level() const { return Own("level") + 1; }
    bool Has(Deal deal) const { return diary.ledger.Count(deal) > 0; }
    /// Who has, soon gets no more videos for a continue. On two phones he does so from the beginning.
    bool SpendsMoney() const { return lifetime.isOnTwoPhones || diary.videoContinues > 0 || Level() > 24; }
    bool IsSociable() const { return Level() > 40; }
    bool PlaysTheCup() const;
    bool HasBadDay() const;
    bool PlaysBadly() const;
    bool TryTap(std::string_view name);
    bool TapFor(std::string_view name, Deal deal, const Goods& certain = {});
    bool Pay(std::string_view name, int price, Deal deal, const Goods& goods = {});
    bool WatchVideo(std::string_view name, std::function<void()> reward);
    bool Buy(std::string_view name, const Goods& goods);

    bool Act();
    bool CatchUp();
    bool OnSheet();
    bool OnPopup(const std::string& popup);
    bool OnReady();
    bool OnCup();
    bool ThrowDice();
    bool OnCompany(const std::string& popup);
    bool OnShow(const std::string& popup);
    bool OnPass();
    bool OnLesson();
    bool OnCleared();
    bool OnContinue();
    bool OnLives();
    bool OnBoosterOffer();
    bool OnEggs();
    bool OnWheel();
    bool OnShop();
    bool OnBundle(const std::string& popup);
    bool OnPiggyBank();
    bool OnSettings();
    bool OnTurn();
    bool UseBooster();
    bool OnMiniGamePopup(const std::string& popup);
    bool OnMiniGame();
    bool OnLobby();
    void CheckTheBooks();
    void Rest(Engine::TimeSpan span);
    void BuyAndLeave();
    void TakeUpTheOtherPhone(const Goods& unheardOf = {});
    void Sleep();
    void ExpectLevelStart();
    void ExpectReadyStart();

    const Lifetime lifetime;
    SharedDiary& shared;
    Diary diary;
    std::mt19937 dice; // his own, so that he draws nothing from the game's
    std::function<void()> onVideoWatched;
    Goods inTheBasket;
    std::string_view wantedBooster;
    std::string missed = "nothing"; // what he would have tapped last, if he could
    bool isUpToDate = true; // else the phone shows what he had when he put it down
    int restlessFrames = 0; // since he has moved a sweet, or won, lost or paid anything
    long caughtUpAt = -60; // in frames; then he looks at the lobby while it is drawn anew
    bool hasAudited = false, isDealing = false, needsCoins = false, isClosing = false, isAtTeamsDoor = false, isLeaving = false;
    int lastErrandLevel = 0, lastShowLevel = 0, lastTeamLevel = 0;
    std::map<int, size_t> heapByLevel;
};
