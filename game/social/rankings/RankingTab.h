#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Custom
{

/// The lobby's rankings: players, teams and friends, of the world or of the player's country. His own row stays in sight.
class RankingTab : public Engine::Component, public ITabContent
{
    DESCRIBE(RankingTab, Engine::Component, list, bubble, teamBubble, topButton, bottomButton, loading, disconnected, friendless,
             friendlessText, groupsOn, groupsOff, regions, regionsOn, regionLabels, ShowPlayers, ShowTeams, ShowFriends, ShowWorld,
             ShowCountry, ShowHallOfFame, OnClickTop, OnClickBottom)

public:
    enum class Group { Players, Teams, Friends };
    enum class SubGroup { Global, Local, HallOfFame };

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
    Engine::Task<> Load(Engine::Cancellation::Token token);
    Engine::Task<Engine::Ref<Ranking>> Fetch() const;
    bool TakesARequest() const;

    int Count() const { return ranking ? std::min(int(ranking->Datas.size()), RankedRow::LastPlace) : 0; }
    int OwnPlace() const; // in the list, as its Order has it
    void ShowRows();
    void Fill(RankedRow& row, int index);
    void OnScrolled();
    static Engine::Task<> ShowProfile(Engine::Ref<Q7NPlatform::Vudazadaz::VudazadazPlayerItemData> player);
    void OnTapped(Engine::Ref<RowData> data, const Engine::Node& row);

    Engine::Weak<RankedList> list;
    Engine::Weak<HoverBubble> bubble, teamBubble;
    Engine::Weak<Engine::Node> topButton, bottomButton, loading, disconnected, friendless, regions;
    Engine::Weak<Engine::Text> friendlessText;
    std::vector<Engine::Weak<Engine::Node>> groupsOn, groupsOff, regionsOn; // what their buttons show when they are chosen, and when not
    std::vector<Engine::Weak<Engine::Text>> regionLabels;

    Group group = Group::Players;
    SubGroup subGroup = SubGroup::Global;
    bool isLookedAt = false;
    Engine::Ref<Ranking> ranking;
    Engine::Cancellation loads;
};
DESCRIBE_ENUM(RankingTab::Group, Players, Teams, Friends)
DESCRIBE_ENUM(RankingTab::SubGroup, Global, Local, HallOfFame)

}
