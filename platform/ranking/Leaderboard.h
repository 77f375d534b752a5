#pragma once

#include "engine/core/Event.h"
#include "platform/band/TeamInfo.h"
#include "platform/common_db/CommonDBData.h"
#include "platform/ranking/Records.h"

namespace Q7NPlatform::Merrik
{

/// A member of the player's group, as the screens show it. An event may derive rows of its own.
class MerrikItemData : public Engine::Object
{
public:
    MerrikItemData(std::string name, const LeaderboardValue& value, int rank);

    bool IsMine() const;

    std::string UserId, Name;
    int Score, Rank; // from 1
    Engine::Json MetaData;
    std::optional<Band::TeamInfo> TeamInfo;
    CommonDB::CommonDBData Common; // his look
};

/// The player's group, as it was when it was last fetched.
class LeaderboardData : public Engine::Object
{
public:
    LeaderboardData(int remainingTime, bool isOver);

    std::vector<Engine::Ref<MerrikItemData>> itemDatas; // by rank
    Engine::DateTime endTime; // on the trusted clock, in universal time
    bool isOver; // before its time too, when enough have reached the goal
    std::string groupId;
    int tier = 0;
    Engine::DateTime groupCreatedAt;
};

/// A kind of ranking event. It registers itself with MerrikHelper::SetMerrikUser.
class IMerrikUser : public Engine::Object
{
public:
    // What the player has in the season that he has joined, each time it changes.
    Engine::Event<int> OnChangeScore, OnChangeRank;
    Engine::Event<const Engine::Json&> OnChangeMetaDatas;

    virtual std::string Key() const = 0;
    virtual int SubmitScoreDelta() const { return 1; } // for each cleared level

    /// How many points may wait for a connection.
    virtual int AllowedLocalServerScoreDiffWithBackup() const { return std::numeric_limits<int>::max(); }

    virtual std::string Name() const = 0; // the player's, as the group sees it
    virtual int GetTier(const RankingDocument& ranking) const = 0; // from 1
    virtual bool IsTarget(const RankingDocument& ranking) const = 0;
    virtual Engine::Ref<MerrikItemData> CreateMerrikItemData(std::string name, const LeaderboardValue& value, int rank) const
    {
        return Engine::New<MerrikItemData>(std::move(name), value, rank);
    }
};

}
