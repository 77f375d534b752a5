#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "game/rewards/RewardManager.h"
#include "platform/ranking/MerrikHelper.h"

namespace Custom
{

/// A ranking event as its player goes through it: he joins a season, wins points against a small group, and is paid for his place. What the
/// service owes him is paid exactly once, whenever the game is closed and whichever answer is lost.
class Contest : public Q7NPlatform::Merrik::IMerrikUser
{
public:
    using Season = Q7NPlatform::Merrik::RankingDocument;
    using Group = Q7NPlatform::Merrik::LeaderboardData;
    using MyData = Q7NPlatform::Merrik::MerrikMyData;
    using Row = Q7NPlatform::Merrik::MerrikItemData;
    enum class State { NotJoined, Progressing, Finished };

    Engine::Event<> Changed; // after each refresh

    // ---- as it was when it was last told

    const std::optional<Season>& CurrentSeason() const { return season; } // the one to settle or to join
    const Engine::Ref<Group>& CurrentGroup() const { return group; } // null while he is in none
    std::optional<MyData> Mine() const { return Q7NPlatform::Merrik::MerrikHelper::GetMyData(*this); }
    Engine::Ptr<Row> MyRow() const;
    State GetState() const;
    bool IsJoinable() const { return season && season->isJoinable; }
    RewardInfos RewardsFor(int rank) const;

    /// Until he can join no more or, once he has, until the end.
    Engine::TimeSpan RemainTime() const;

    // ---- what he does

    /// False when the service did not answer; then all stays as it was.
    Engine::Task<bool> Refresh();
    Engine::Task<bool> Join(); // true also when he had joined before
    Engine::Task<> CountLevel(); // that he has cleared
    bool HasScored = false; // the group has heard of it, and the icon has not shown it yet

    // ---- from a screen, which waits, and says so when there is no answer

    Engine::Task<> Open(); // looks how it stands, and shows that
    Engine::Task<bool> JoinFromScreen();

    /// The others see him by his name. Who has none is asked for one.
    static Engine::Task<bool> AskForName(); // true when he has one

    bool IsSettled() const { return CurrentSettlement().isBooked; } // its prize is booked, but the service has not heard that he has it
    /// Books the prize of a season that is over. Without one the list is empty; nothing means that the service could not be asked.
    Engine::Task<std::optional<RewardInfos>> Claim();
    /// Takes leave of a season that is over, once its prize is on the disk. Until this has worked he can join no other.
    Engine::Task<bool> Confirm();

    /// For a screen that waits: false when there is no answer so soon. It comes all the same, for the next look.
    static Engine::Task<bool> InTime(Engine::Task<bool> request, double seconds);

    std::string Name() const override; // the player's, as all rankings show it

protected:
    virtual std::string Where() const = 0; // in the economy log
    virtual Engine::Task<> ShowState() = 0;
    virtual Engine::Task<> ShowEnd(Engine::Ref<Group> standings, RewardInfos prize) = 0; // the prize is booked

    /// Pays for a season that is over, shows its end once, and takes leave of it. Nothing when that has not worked yet: then he is still
    /// in it, and the next time it goes on from there.
    Engine::Task<std::optional<RewardInfos>> Settle();

private:
    /// A claim that was begun: if its answer was lost, the service says later that the prize was claimed.
    struct Settlement
    {
        DESCRIBE_RECORD(Settlement, group, isBooked, prize)
        std::string group; // a season may have several
        bool isBooked = false;
        RewardInfos prize;
    };
    std::string SettlementKey() const { return "ContestSettlement_" + Key(); }
    Settlement CurrentSettlement() const; // its group is empty when none was begun

    std::optional<Season> season;
    Engine::Ref<Group> group;
};

}
