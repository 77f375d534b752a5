#include "game/social/teams/TeamLists.h"

#include "engine/core/Words.h"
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
        row->SetData(teams.at(size_t(index)), [this](const std::string& teamId) { OnClickTeamButton(teamId).Start(); });
        return row->GetNode();
    };
    tableView->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
}

void TeamListUI::OnDisabled()
{
    questions.Renew();
    tableView->ClearAllCells();
}

Task<> TeamListUI::LoadRecommended()
{
    return Show(TeamDBController::Instance().GetTeamListAsync(std::nullopt, MostTeams), Localized("TEAM_NONE_TO_JOIN"));
}

/// What was there stays until the answer comes.
Task<> TeamListUI::Show(Task<Found> question, std::string whenNone)
{
    questions.Renew();
    const Cancellation::Token token = questions.GetToken();
    tableView->RefreshAll();
    suggestion->SetActive(false);
    loading->SetActive(teams.empty());
    const Found found = co_await question;
    if (token.IsCancelled()) co_return;
    loading->SetActive(false);
    if (!found.HasError()) teams = found.data;
    tableView->RefreshAll(!found.HasError());
    if (teams.empty()) Suggest(found.HasError() ? TeamRequest::NoticeFor(found.error) : whenNone);
}

void TeamListUI::Suggest(const std::string& words)
{
    suggestion->SetActive(true);
    suggestionText->SetText(words);
}

Task<> TeamListUI::OnClickTeamButton(std::string teamId)
{
    if (!OpensPendingTeams() && TeamDBController::Instance().IsPendingTeamId(teamId))
    {
        MessageBoxAnim::ShowText(TeamTexts::Pending(), 1000, 1);
        co_return;
    }
    const JoinType joined = co_await TeamInfoPopup::OpenPopup(teamId, Zone());
    if (IsActive()) tableView->RefreshAll(); // he may have asked to join
    if (joined == JoinType::Pending) MessageBoxAnim::ShowText(TeamTexts::Pending(), 1000, 1);
}

// ---- by name

Task<> TeamSearchUI::OnClickSearch()
{
    const std::string name = searchText->Value();
    if (name.empty()) co_return co_await LoadRecommended();
    if (CountCharacters(name) < FewestCharacters)
    {
        MessageBoxAnim::Show("TEAM_SEARCH_TOO_SHORT", 1000, 1);
        searchText->SetValue("");
        co_return co_await LoadRecommended();
    }
    const auto search = [](std::string name) -> Task<Found>
    {
        const Found found = co_await TeamRequest::Ask(TeamDBController::Instance().SearchTeamAsync(name, std::nullopt, MostTeams));
        if (!found.HasError() && found.data.empty()) MessageBoxAnim::Show("TEAM_SEARCH_NONE", 1000, 1);
        co_return found;
    };
    co_await Show(search(name), Localized("TEAM_SEARCH_NONE"));
}

void TeamSearchUI::OnClickCreateTeam() { PopupUtility::Show<TeamCreatePopup>(); }
