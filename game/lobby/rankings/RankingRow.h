#pragma once

#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "platform/leaderboard/Rows.h"
#include "platform/ranking/Leaderboard.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// A player, a friend or a team in a ranking: the template "RankingRow", which the list lends out again and again.
class RankingRow : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(RankingRow, Q7NModule::VQPool::Recycler, ground, ownGround, rank, medal, look, crest, playerName, teamBadge, teamName, count,
             OnClickRow)

public:
    static constexpr int LastRank = 1000; // whoever comes after that has none
    static constexpr Engine::Vector2 Size{672, 112};

    void SetData(const Q7NPlatform::Vudazadaz::VudazadazItemData& data);
    void SetData(const Q7NPlatform::Merrik::MerrikItemData& rival); // in an event
    void SetOwnWithoutRank(); // the player, who is in no list

    std::function<void()> WhenTapped;
    void OnClickRow()
    {
        if (WhenTapped) WhenTapped();
    }

private:
    struct Content
    {
        int rank = LastRank + 1;
        bool isMine = true;
        std::string name = {}, second = {}; // the second line is a player's team or a team's members
        int badge = -1, count = 0;
        std::optional<UserProfile::UserProfileInfo> profile = {}; // a team has none
    };
    void Show(const Content& content);

    Engine::Weak<Engine::Node> ground, ownGround, medal;
    Engine::Weak<UserProfile::UserProfileIconView> look;
    Engine::Weak<Engine::Image> crest, teamBadge;
    Engine::Weak<Engine::Text> rank, playerName, teamName, count;
};

}
