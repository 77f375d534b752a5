#pragma once

#include "engine/core/GuardEach.h"
#include "engine/core/Object.h"
#include "platform/band/TeamInfo.h"
#include "platform/common_db/CommonDBData.h"
#include "platform/leaderboard/Records.h"

namespace Q7NPlatform::Vudazadaz
{

/// A row of a ranking.
class VudazadazItemData : public Engine::Object
{
public:
    int Rank; // from 1

    virtual bool IsMine() const = 0;

protected:
    VudazadazItemData(std::string_view row, int rank); // the log knows the row by its class
};

class VudazadazUserItemDataBase : public VudazadazItemData
{
public:
    bool IsMine() const override;

    std::string UserId, Name, Country;
    int Score1, Score2; // cleared levels, and stages of the cup
    bool HasTeam;
    std::string TeamId, TeamName;
    int TeamBadgeIndex; // 0 without a team, -1 when it is not known
    std::optional<CommonDB::CommonDBData> Common; // his look, when it came along

protected:
    VudazadazUserItemDataBase(std::string_view row, const PlayerItemData& record, int rank);
};

class VudazadazPlayerItemData final : public VudazadazUserItemDataBase
{
public:
    VudazadazPlayerItemData(const PlayerItemData& record, int rank) : VudazadazUserItemDataBase("VudazadazPlayerItemData", record, rank) {}
};

class VudazadazFriendItemData final : public VudazadazUserItemDataBase
{
public:
    VudazadazFriendItemData(const PlayerItemData& record, int rank) : VudazadazUserItemDataBase("VudazadazFriendItemData", record, rank) {}
};

class VudazadazTeamItemData final : public VudazadazItemData
{
public:
    VudazadazTeamItemData(const TeamItemData& record, int rank);
    bool IsMine() const override;

    /// A whole number of the team's free data. What is none, or data that are missing altogether, are logged and give the neutral value.
    int GetMetaDataToIntSafely(std::string_view key, int defaultValue) const;

    std::string TeamId, Name, Country;
    int Score, MemberCount;
    Engine::Json MetaData;
    int TeamBadgeIndex;
};

/// One ranking. It is filled anew in place, so a screen may keep it.
class VudazadazItemDataCollection : public Engine::Object
{
public:
    std::vector<Engine::Ref<VudazadazItemData>> Datas; // by rank
    Engine::Ref<VudazadazItemData> MyItemData; // the player's own row, if he is in the list

    bool HasData() const { return hasData; } // a list has come, and be it an empty one
    bool HasRank() const { return MyItemData.Get() != nullptr; }

    void Reset()
    {
        Datas.clear();
        MyItemData = nullptr;
    }

    /// A record that makes no row is left out, and the next keep their ranks.
    template <class Row, class Record> void Update(const std::optional<std::vector<Record>>& records)
    {
        Reset();
        hasData = records.has_value();
        if (!records) return;
        int rank = 0;
        Engine::GuardEach(*records, [&](const Record& record)
        {
            Datas.push_back(Engine::New<Row>(record, ++rank));
            if (Datas.back()->IsMine()) MyItemData = Datas.back();
        });
    }

private:
    bool hasData = false;
};

}
