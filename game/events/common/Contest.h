#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "game/data/SavedValue.h"
#include "game/rewards/RewardManager.h"
#include "platform/ranking/MerrikHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

struct ContestResult;

/// A ranking event as its player goes through it: he joins a season, wins points against a small group, and is paid for his place. What the
/// service owes him is paid exactly once, whenever the game is closed and whichever answer is lost. ContestViews.h has its icon and its
/// tile, ContestPopups.h its prize.
class Contest : public Q7NPlatform::Merrik::IMerrikUser
{
public:
    using Season = Q7NPlatform::Merrik::RankingDocument;
    using Group = Q7NPlatform::Merrik::LeaderboardData;
    using MyData = Q7NPlatform::Merrik::MerrikMyData;
    using Row = Q7NPlatform::Merrik::MerrikItemData;
    NAMED_MEMBER_ENUM(State, NotJoined, Progressing, Finished)

    /// By its key, as templates name it.
    static Contest& Of(const std::string& key);
    /// Before the first scene.
    static void Enter(Ref<Contest> contest);

    const int UnlockLevel; // so many must be cleared
    Event<> Changed; // after each refresh

    // ---- as it was when it was last told

    const std::optional<Season>& CurrentSeason() const; // the one to settle or to join; it is remembered over a start
    const Ref<Group>& CurrentGroup() const { return group; } // null while he is in none
    std::optional<MyData> Mine() const { return Q7NPlatform::Merrik::MerrikHelper::GetMyData(*this); }
    Ptr<Row> MyRow() const;
    std::optional<int> MyRank() const; // until his group is told, as the phone remembers it: 0 when it does not know
    State GetState() const;
    bool IsUnlocked() const;
    bool IsJoinable() const; // in time, and by anybody
    RewardInfos RewardsFor(int rank) const;
    RewardInfos GetMyReceivableReward() const; // for his place as it is, if he has points enough for it
    bool HasSeenEnd() const { return CurrentSettlement().isSeen; } // and has his prize, but has not left yet

    TimeSpan TimeUntil(DateTime Season::* moment) const; // on the trusted clock
    virtual TimeSpan RemainTime() const { return TimeUntil(&Season::endTime); }
    virtual bool IsInSight() const = 0; // at the edge of the lobby
    virtual bool HasTile() const = 0; // among the events, locked or not

    // ---- what he does

    /// False when the service did not answer; then all stays as it was. Whoever asks meanwhile waits for the same answer.
    Task<bool> Refresh();
    Task<bool> Join(); // true also when he had joined before
    Task<> CountLevel(); // that he has cleared
    Task<> TellWhoHeIs(); // the group has his old name or team

    bool HasScored = false; // the group has heard of it, and the icon has not shown it yet
    int ShownRank = 0; // on the icon; 0 before it has shown one

    // ---- from a screen, which waits, and says so when there is no answer

    static constexpr const char* NoAnswer = "Server is unstable... please try again later.";
    virtual Task<> Open(); // looks how it stands, and shows that
    Task<bool> JoinFromScreen();

    /// The others see him by his name. Who has none is asked for one.
    static Task<bool> AskForName(); // true when he has one

    /// Books the prize of a season that is over. Without one the list is empty; nothing means that the service could not be asked, or
    /// refused. Whoever asks meanwhile gets the same answer.
    Task<std::optional<RewardInfos>> Claim();
    const std::string& Refusal() const { return refusal; } // of the last claim: what the service gave as its result, or nothing
    /// Takes leave of a season whose end he has seen, once its prize is on the disk. Until this has worked he can join no other.
    Task<bool> Confirm();

    /// For a screen that waits: false when there is no answer so soon. It comes all the same, for the next look.
    static Task<bool> InTime(Task<bool> request, double seconds);

    std::string Key() const override { return key; }
    std::string Name() const override; // the player's, as all rankings show it
    static std::string RankToString(int rank); // "1st"

    /// For pictures: a season that is on, for a player who has seen nothing of it yet.
    static void RememberSample(const std::string& key);

protected:
    Contest(std::string key, int unlockLevel) : UnlockLevel(unlockLevel), key(std::move(key)) {}

    virtual std::string Where() const = 0; // in the economy log
    virtual std::string Speaker() const = 0; // of its lines in the developers' log
    virtual std::string JoinSpeaker() const { return Speaker() + ".JoinAsync"; } // when he is not let in
    /// What it does and what the service says is there for whoever looks for a lost prize: "HeroRushHelper.JoinAsync joinResult(Success)".
    void Note(std::string_view what) const;
    virtual bool MayJoin() const { return true; } // else the player is told why not
    bool IsTold() const { return isTold; } // the season, in the last refresh
    virtual int LeastScoreForPrize() const { return 1; }
    /// When the service has lost his group, and he has won nothing there. Else he asks again next time.
    virtual bool EndsWithoutRanking() const { return true; }
    virtual void OnToldSeason(const Season& told) {}
    virtual void OnJoined() {} // just now; the group is not known yet
    virtual void OnConfirmed() = 0; // he is still in the group, for the last time
    virtual Q7NModule::Core::LockLook LeavingLook() const { return {false, "", true}; } // while the service is told that he goes
    virtual void TellNotJoined() const; // the service did not let him in, or gave no answer
    virtual Task<> ShowState() = 0;
    virtual Task<> ShowEnd(ContestResult result) = 0; // the prize is booked
    virtual Task<> ShowRefusal(std::string reason) = 0; // it could not be: what the service gave as its result, or nothing

    /// Pays for a season that is over, shows its end until he has seen it, and takes leave of it. Nothing when that has not worked yet:
    /// then he is still in it, and the next time it goes on from there.
    Task<std::optional<ContestResult>> Settle();

private:
    /// What he has had of the last group. It travels with his wallet, so that a prize is booked once in each save, whichever phone claims
    /// it. It stays after the end, since another phone may still know the group.
    struct Settlement
    {
        DESCRIBE_RECORD(Settlement, group, isBooked, isSeen, prize)
        std::string group; // a season may have several
        bool isBooked = false, isSeen = false;
        RewardInfos prize;
    };
    static std::string SeasonKey(const std::string& key) { return fmt::format("MerrikRaceHelper_CachedRanking_{}", key); }
    Settlement CurrentSettlement() const;

    Task<bool> Look();
    Task<std::optional<RewardInfos>> Book();
    Task<bool> TakeLeave();
    /// A prize or an end that fails for a fault of the program is reported by name.
    template <class T> Task<T> Reported(Task<T> step, const char* where, const char* what) const;
    /// Counts what the group is being told, so that nobody looks at it before.
    template <class T> Task<T> Tell(Task<T> request)
    {
        ++tellings;
        const T answer = co_await request;
        --tellings;
        co_return answer;
    }

    const std::string key;
    SavedValue<Settlement> settled{"ContestSettlement_" + key, InCloud};
    mutable std::optional<Season> season;
    mutable std::string damagedSeason; // as it is stored
    Ref<Group> group;
    Task<bool> look = Task<bool>::Done(false);
    Task<std::optional<RewardInfos>> claim = Task<std::optional<RewardInfos>>::Done(std::nullopt);
    std::string refusal;
    int tellings = 0;
    bool isTold = false;
};

/// How a group stands, or how it ended for the player.
struct ContestResult
{
    Ref<Contest::Group> standings;
    RewardInfos prize; // booked, or still to be claimed

    Ptr<Contest::Row> Mine() const;
    int Rank() const { return Mine() ? Mine()->Rank : 0; }

    /// For pictures: a group of these, each with fewer points than the one before.
    static ContestResult Sample(std::initializer_list<std::pair<const char*, int>> namesAndScores, int ownRank, RewardInfos prize = {},
                                bool isOver = false);
};

}
