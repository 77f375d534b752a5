/*
 * Lists teams to join, either recommended or found by name, and opens the one that is tapped. A
 * load begins with BeginQuestion, which makes the one before it void, and ends in Show, which the
 * search extends with a note for an empty list. After waits the code looks at its token or at
 * IsActive, because a newer question may have been asked or the view closed meanwhile.
 */
#include "game/social/teams/TeamLists.h"

#include "engine/text/AsWritten.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/social/teams/TeamCreateUI.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/TeamBadge.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::VQPool::Pool;
using Q7NPlatform::Band::DBErrorCode, Q7NPlatform::Band::Team, Q7NPlatform::Band::TeamDBController;

REGISTER(TeamUIBase)
REGISTER(TeamListItem)
REGISTER(TeamListUI)
REGISTER(TeamSearchUI)

void TeamListItem::SetData(const Team& team, std::function<void(const std::string&)> whenTapped)
{
    // Asked once for both buttons below, so exactly one of them shows.
    const bool isPending = TeamDBController::Instance().IsPendingTeamId(team.UId);
    teamId = team.UId;
    tapped = std::move(whenTapped);
    teamName->SetText(AsWritten(team.Name));
    teamWords->SetText(AsWritten(team.Description));
    teamBadge->SetSprite(TeamBadge::SpriteName(team.BadgeIndex));
    memberCount->SetText(fmt::format("{}/{}", team.CurrentMemberCount, team.MaxMemberCount));
    closed->SetActive(team.IsClosed);
    pendingBtnRoot->SetActive(isPending);
    viewBtnRoot->SetActive(!isPending);
}

// ---- the recommended ones

void TeamListUI::OnCreated()
{
    tableView->OnGetTotalCellItemCount = [this] { return int(teams.size()); };
    tableView->OnGetCellItemSize = [](int) { return TeamListItem::Size; };
    tableView->OnGetCellItem = [this](int index) -> Ptr<Node>
    {
        const Ptr<TeamListItem> row = Pool::GetItem<TeamListItem>("Band_TeamListItem", tableView->Content());
        if (!row) return nullptr;
        row->GetNode().SetScale(1);
        // The tap hands on the team's id, not its index, so it still means the same team after the
        // list was replaced.
        row->SetData(teams.at(size_t(index)), [this](const std::string& teamId) { OnClickTeamButton(teamId).Start(); });
        return row->GetNode();
    };
    tableView->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
}

void TeamListUI::OnDisabled()
{
    // An answer still on its way must not fill a closed list. The teams themselves are kept, and
    // the next opening shows them while it loads.
    questions.Renew();
    tableView->ClearAllCells();
}

/// What was there stays until the answer comes.
Cancellation::Token TeamListUI::BeginQuestion()
{
    questions.Renew();
    tableView->RefreshAll();
    loading->SetActive(teams.empty());
    // Taken after Renew, so it belongs to the new question; one taken before would be void
    // already.
    return questions.GetToken();
}

Task<> TeamListUI::LoadRecommended()
{
    const Cancellation::Token token = BeginQuestion();
    while (!TeamDBController::Instance().IsTeamDBValid()) co_await Frame.Next(token);
    const Found found = co_await TeamDBController::Instance().GetTeamListAsync(std::nullopt, MostTeams);
    // When two loads overlap, the second has made this token void, so the first stops here and
    // only the latest answer reaches Show.
    token.ThrowIfCancelled();
    Show(found, "TEAM_NONE_TO_JOIN");
}

/// A failure does not mean that there are none.
void TeamListUI::Show(const Found& found, const char*)
{
    loading->SetActive(false);
    // With an error the earlier teams stay in the list.
    if (!found.HasError()) teams = found.data;
    tableView->RefreshAll();
}

// The id is taken by value, since the row that sent it may be reused during the waits.
Task<> TeamListUI::OnClickTeamButton(std::string teamId)
{
    TeamDBController& teams = TeamDBController::Instance();
    if (teams.IsPendingTeamId(teamId)) co_await TeamRequest::Hold(teams.UpdateMyInfoAsync());
    if (!IsActive()) co_return; // he was taken
    // Asked again, as the update above may have settled his request. A view whose
    // OpensPendingTeams holds goes on to the popup anyway.
    if (!OpensPendingTeams() && teams.IsPendingTeamId(teamId))
    {
        MessageBoxAnim::ShowText(TeamTexts::Pending(), 1000, 1);
        co_return;
    }
    const JoinType joined = co_await TeamInfoPopup::OpenPopup(teamId, Zone());
    if (IsActive()) tableView->RefreshAll(); // he may have asked to join
    // Told even when the list has closed in the meantime; only the refresh needs it open.
    if (joined == JoinType::Pending) MessageBoxAnim::ShowText(TeamTexts::Pending(), 1000, 1);
}

// ---- by name

void TeamSearchUI::Show(const Found& found, const char* whenNone)
{
    // The base takes over the new teams first, so that IsEmpty judges them and not the old ones.
    TeamListUI::Show(found, whenNone);
    suggestion->SetActive(IsEmpty());
    // After a failure the earlier teams remain, so this text is seen only if there were none.
    suggestionText->SetText(found.HasError() ? TeamRequest::NoticeFor(found.error) : Localized(whenNone));
}

Task<> TeamSearchUI::OnClickSearch()
{
    constexpr const char* none = "TEAM_SEARCH_NONE";
    const std::string name = searchText->Value();
    // Searching for nothing leads back to the recommended teams without a notice; a name that is
    // too short does so with one and empties the field.
    if (name.empty()) co_return co_await LoadRecommended();
    if (IsTooShort(name))
    {
        MessageBoxAnim::Show("TEAM_SEARCH_TOO_SHORT", 1000, 1);
        searchText->SetValue("");
        co_return co_await LoadRecommended();
    }
    // He may have been accepted by now. This is settled before BeginQuestion, so a search that has
    // become pointless leaves the table alone.
    if (Teams().MayHaveNews()) co_await TeamRequest::Hold(Teams().UpdateMyInfoAsync());
    if (!IsActive()) co_return; // he was taken
    const Cancellation::Token token = BeginQuestion();
    const Found found = co_await TeamRequest::Ask(TeamDBController::Instance().SearchTeamAsync(name, std::nullopt, MostTeams));
    token.ThrowIfCancelled();
    Show(found, none);
    // Only a search that succeeded may say that there are none.
    if (!found.HasError() && IsEmpty()) MessageBoxAnim::Show(none, 1000, 1);
}

void TeamSearchUI::OnClickCreateTeam() { PopupUtility::Show<TeamCreatePopup>(); }
