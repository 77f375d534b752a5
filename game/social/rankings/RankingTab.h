#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Custom
{

/// The lobby's rankings: players, teams and friends, of the world or of the player's country. His own row stays in sight.
class RankingTab : public Component, public ITabContent
{
    DESCRIBE(RankingTab, Component, list, bubble, teamBubble, topButton, bottomButton, loading, disconnected, friendless, friendlessText,
             groupsOn, groupsOff, regions, regionsOn, regionLabels, ShowPlayers, ShowTeams, ShowFriends, ShowWorld, ShowCountry,
             ShowHallOfFame, OnClickTop, OnClickBottom)

public:
    NAMED_MEMBER_ENUM(Group, Players, Teams, Friends)
    NAMED_MEMBER_ENUM(SubGroup, Global, Local, HallOfFame)

    void Init() override;
    void Refresh() override;
    void Abandon() override
    {
        isLookedAt = false;
        loads.Renew();
    }

    void ShowPlayers() { Choose(Group::Players, SubGroup::Global); }
    void ShowTeams() { Choose(Group::Teams, SubGroup::Global); }
    void ShowFriends() { Choose(Group::Friends, SubGroup::Global); }
    void ShowWorld() { Choose(group, SubGroup::Global); }
    void ShowCountry() { Choose(group, SubGroup::Local); }
    void ShowHallOfFame() { Choose(group, SubGroup::HallOfFame); } // there is no such list, so no button leads there
    void OnClickTop() { list->GoTo(0); }
    void OnClickBottom() { list->GoTo(Count() - 1); }

protected:
    void OnDestroyed() override { loads.Cancel(); }

private:
    using Ranking = Q7NPlatform::Vudazadaz::VudazadazItemDataCollection;
    using RowData = Q7NPlatform::Vudazadaz::VudazadazItemData;

    void Choose(Group chosen, SubGroup chosenPart);
    Task<> Load(Cancellation::Token token);
    Task<Ref<Ranking>> Fetch() const;
    bool TakesARequest() const;

    int Count() const { return ranking ? std::min(int(ranking->Datas.size()), RankedRow::LastPlace) : 0; }
    int OwnPlace() const; // in the list, as its Order has it
    void ShowRows();
    void Fill(RankedRow& row, int index);
    void OnScrolled();
    static Task<> ShowProfile(Ref<Q7NPlatform::Vudazadaz::VudazadazPlayerItemData> player);
    void OnTapped(Ref<RowData> data, const Node& row);

    Weak<RankedList> list;
    Weak<HoverBubble> bubble, teamBubble;
    Weak<Node> topButton, bottomButton, loading, disconnected, friendless, regions;
    Weak<Text> friendlessText;
    std::vector<Weak<Node>> groupsOn, groupsOff, regionsOn; // what their buttons show when they are chosen, and when not
    std::vector<Weak<Text>> regionLabels;

    Group group = Group::Players;
    SubGroup subGroup = SubGroup::Global;
    bool isLookedAt = false;
    Ref<Ranking> ranking;
    Cancellation loads;
};

}
