/*
 * Fills the lobby's ranking list and keeps it in step with the chosen group and region. A choice
 * goes through Choose to Refresh, which sets the buttons, renews the cancellation and starts Load.
 * Load fetches a collection into `ranking`, and ShowRows then gives the list a row count and the
 * player's own place. The list calls back into Fill for its rows, and Fill reads `ranking` and
 * OwnPlace again, so the rows have to be shown anew whenever `ranking` changes. Taps lead from
 * OnTapped to a bubble, and from there to a profile or a team.
 */
#include "game/social/rankings/RankingTab.h"

#include "engine/drawing/Camera.h"
#include "game/analytics/LogHelper.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/rankings/RankingRow.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/Prelude.h"
#include "game/social/rankings/PlayerInRankings.h"
#include "game/ui/themes/GlobalFontMaterialData.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"
#include "platform/sound/VQSoundHelper.h"

namespace Custom
{

using namespace Q7NPlatform::Vudazadaz;
using Q7NPlatform::Band::DBErrorCode, Q7NPlatform::Band::TeamDBController, Q7NPlatform::Band::TeamMember;
using Q7NPlatform::Talvor::TalvorHelper;
using UserProfile::UserProfileHelper;

REGISTER(RankingTab)

static const ListEntry fillsTheRankingTab(ContentTab::Contents, int(CustomTabType::LeaderBoard), [] { return "RankingTab"; });

void RankingTab::Init()
{
    list->Fill = [this](RankedRow& row, int index) { Fill(row, index); };
    list->Scrolled.Add(*this, &RankingTab::OnScrolled);
    PlayerInRankings::Changed.Add(*this, [this]
    {
        // The event can also come after Abandon. The tab then asks for nothing, as its next
        // Refresh loads anew anyway.
        if (isLookedAt) Refresh();
    });
}

// ---- what is shown

void RankingTab::Refresh()
{
    isLookedAt = true;
    for (size_t i = 0; i < groupsOn.size(); ++i)
    {
        // The index is the enum's value, so the nodes must stand in the order of Group, and
        // groupsOff must be at least as long as groupsOn. With Teams chosen (1), groupsOn[1],
        // groupsOff[0] and groupsOff[2] are visible.
        groupsOn[i]->SetActive(i == size_t(group));
        groupsOff[i]->SetActive(i != size_t(group));
    }
    regions->SetActive(group != Group::Friends);
    for (size_t i = 0; i < regionsOn.size(); ++i)
    {
        using Outlines = Data::GlobalFontMaterialData;
        const bool isOn = i == size_t(subGroup);
        regionsOn[i]->SetActive(isOn);
        regionLabels[i]->SetStyle(Outlines::Get(isOn ? Outlines::Type::Blue : Outlines::Type::PurpleDeepOutLine));
    }
    // The renewal must come before the new token is taken: it cancels the token of a load that
    // still waits, so a late answer cannot overwrite the newer choice.
    loads.Renew();
    Load(loads.GetToken()).Start();
}

/// What was chosen already is looked at anew.
void RankingTab::Choose(Group chosen, SubGroup chosenPart)
{
    group = chosen;
    subGroup = chosenPart;
    Refresh();
}

// Tells whether Fetch will have to wait for an answer. Friends are asked for each time; for
// players and teams it depends on the helper's cache, whichever region is chosen. Load has to ask
// this before Fetch.
bool RankingTab::TakesARequest() const
{
    if (group == Group::Friends) return true;
    return group == Group::Players ? VudazadazHelper::IsWillUpdatePlayersCache() : VudazadazHelper::IsWillUpdateTeamsCache();
}

// For friends the region is ignored. The hall of fame gives a finished task with null, which Load
// shows like a missing answer: no rows, and the `disconnected` node.
Task<Ref<RankingTab::Ranking>> RankingTab::Fetch() const
{
    if (group == Group::Friends) return VudazadazHelper::GetFriendItemDataCollection();
    const bool isOfPlayers = group == Group::Players;
    switch (subGroup)
    {
    case SubGroup::Global:
        return isOfPlayers ? VudazadazHelper::GetGlobalPlayerItemDataCollection() : VudazadazHelper::GetGlobalTeamItemDataCollection();
    case SubGroup::Local:
        return isOfPlayers ? VudazadazHelper::GetLocalPlayerItemDataCollection() : VudazadazHelper::GetLocalTeamItemDataCollection();
    case SubGroup::HallOfFame: return Task<Ref<Ranking>>::Done(nullptr);
    }
}

/// What is known already is there at once; else the list is empty until it comes. Another choice ends the wait.
Task<> RankingTab::Load(Cancellation::Token token)
{
    disconnected->SetActive(false);
    friendless->SetActive(false);
    loading->SetActive(TakesARequest());
    if (TakesARequest())
    {
        // The old rows belong to the former choice, so they go before a wait. When the cache will
        // answer they stay until the new ones replace them, and the list does not flicker empty.
        ranking = nullptr;
        ShowRows();
    }
    const std::string what = fmt::format("LeaderboardDataHelper.GetLeaderboardData({},{})", NameOf(group), NameOf(subGroup));
    LogHelper::SendVerboseLog(what);
    const Ref<Ranking> fetched = co_await Fetch();
    // Nothing of the tab may be touched before this check, as the tab may have been left,
    // destroyed or refreshed meanwhile. Past it `group` is still the one that was fetched, because
    // Choose changes it together with a renewal.
    if (token.IsCancelled()) co_return;
    LogHelper::SendVerboseLog(fmt::format("{} end: {} rows", what, fetched ? int(fetched->Datas.size()) : -1));
    ranking = fetched;
    loading->SetActive(false);
    disconnected->SetActive(!ranking || !ranking->HasData());
    // Up to one row counts as having no friends. This needs HasData, so it never shows together
    // with `disconnected`.
    friendless->SetActive(group == Group::Friends && ranking && ranking->HasData() && ranking->Datas.size() <= 1);
    friendlessText->SetText(Localized(TalvorHelper::IsSocialLoggedIn() ? "RANKING_NO_FRIENDS_YET" : "RANKING_FRIENDLESS"));
    ShowRows();
}

// ---- rows

/// A player or a team without a rank comes after all others.
int RankingTab::OwnPlace() const
{
    if (!ranking || !ranking->HasData()) return -1;
    // Ranks count from 1 and places from 0, so rank 7 is place 6. A rank beyond LastPlace is
    // treated like no rank, as Count is cut off there too.
    if (ranking->HasRank() && ranking->MyItemData->Rank <= RankedRow::LastPlace) return ranking->MyItemData->Rank - 1;
    const bool hasOwnRow = group == Group::Players || (group == Group::Teams && TeamDBController::Instance().HasTeam());
    // Count is one past the last ranked row: with 40 rows the own row becomes place 40, which Fill
    // draws without a rank. Friends, and a player without a team among the teams, get -1, which
    // means no own row.
    return hasOwnRow ? Count() : -1;
}

void RankingTab::ShowRows() { list->Show({.count = Count(), .own = OwnPlace()}); }

void RankingTab::Fill(RankedRow& row, int index)
{
    // The list must be built from RankingRow; the cast of a reference throws for any other kind of
    // row.
    auto& ranked = dynamic_cast<RankingRow&>(row);
    if (index >= Count())
    {
        if (index == OwnPlace()) return group == Group::Teams ? ranked.SetOwnTeamWithoutRank() : ranked.SetOwnWithoutRank();
        LogHelper::SendAssertLog("LeaderboardTableView.TableViewOnGetCellItem",
                                 fmt::format("Index Out Of Range: {} >= {}", index, ranking ? int(ranking->Datas.size()) : -1));
        return row.GetNode().SetActive(false); // its place stays empty
    }
    // The place in the list is also the index in Datas, so the collection has to be sorted by rank
    // for OwnPlace to hit the player's row.
    const Ref<RowData> data = ranking->Datas.at(size_t(index));
    ranked.SetData(*data);
    if (index != OwnPlace()) row.WhenTapped = [this, data, node = &row.GetNode()] { OnTapped(data, *node); };
}

/// The way to an end is offered to who is more than half a screen away from it.
void RankingTab::OnScrolled()
{
    const Node& content = list->Table().Content();
    // The safe area is converted to units in which the whole screen is 1280 high: 2000 of 2500
    // pixels give 1024. The top button then appears beyond 512. The bottom one needs 1.5 screens,
    // since one screen of the content is in view already: 1536 from the end leaves 512 below it.
    const float screen = Screen::SafeArea().height * 1280 / Screen::Size().y, at = std::abs(content.AnchoredPosition().y);
    topButton->SetActive(at > screen / 2);
    bottomButton->SetActive(at < content.Size().y - screen * 1.5f);
}

/// A tap on a friend without a team leads nowhere, and is not heard.
void RankingTab::OnTapped(Ref<RowData> data, const Node& row)
{
    const auto* const contact = dynamic_cast<const VudazadazFriendItemData*>(data.Get());
    if (contact && !contact->HasTeam) return;
    VQSoundHelper::Play("Vudazadaz_button_click");
    const Vector3 at = row.ToWorld(row.LocalRect().Center());
    if (const Ref<VudazadazPlayerItemData> player(dynamic_cast<VudazadazPlayerItemData*>(data.Get())); player)
        return bubble->Show(at, [player] { ShowProfile(player).Start(); });

    // What is left is a friend with a team or a team's own row. The reference cast throws if it is
    // neither.
    const std::string id = contact ? contact->TeamId : dynamic_cast<const VudazadazTeamItemData&>(*data).TeamId;
    if (id.empty()) return LogHelper::SendVerboseLog("LeaderboardRoot.ShowTeamBubble : teamId is null");
    teamBubble->Show(at, [id] { TeamInfoPopup::OpenPopup(id, "ByLeaderboard").Start(); });
}

/// The lives that he has given are known to his team.
Task<> RankingTab::ShowProfile(Ref<VudazadazPlayerItemData> player)
{
    int helps = 0;
    if (player->HasTeam)
    {
        const auto [error, team] =
            co_await TeamRequest::AskOnTap(TeamDBController::Instance().GetTeamInfoAsync(player->TeamId), {false, "", true});
        // Without the team's data no profile opens at all. A player who is missing among the
        // members still gets one, with 0 helps.
        if (error != DBErrorCode::None || team.UId.empty()) co_return;
        if (const TeamMember* member = team.Members.Find(player->UserId)) helps = member->HelpCount;
    }
    UserProfileHelper::ShowProfile({.UserId = player->UserId,
                                    .UserName = player->Name,
                                    .Level = player->Score1,
                                    .HelpCount = helps,
                                    .Common = player->Common.value_or(Q7NPlatform::CommonDB::CommonDBData())},
                                   {.UId = player->TeamId, .Name = player->TeamName, .BadgeIndex = player->TeamBadgeIndex});
}

}
