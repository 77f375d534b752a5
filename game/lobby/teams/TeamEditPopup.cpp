/*
 * Edits the player's own team in the shared form. The form starts from the team data that the
 * controller holds; saving checks the words, sends the settings, and closes with true once the
 * service has accepted them.
 */
#include "game/lobby/teams/TeamEditPopup.h"

#include "game/lobby/teams/TeamRequest.h"
#include "game/Prelude.h"
#include "platform/band/TeamDBController.h"

using namespace Custom;
using Q7NPlatform::Band::Team, Q7NPlatform::Band::TeamDBController;

REGISTER(TeamEditPopup)

void TeamEditPopup::OnWillEnter() { teamEditHolder->Setup(TeamDBController::Instance().TeamData()); }

Task<> TeamEditPopup::OnClickSave()
{
    Q7NLogger::Log("TeamEditPopup.EditTeam");
    if (!teamEditHolder->IsSound()) co_return;
    auto& teams = TeamDBController::Instance();
    const Team edited = teamEditHolder->TeamData();
    const auto settings = [](const Team& team) { return std::tie(team.BadgeIndex, team.Description, team.IsClosed, team.MinLevel); };
    // The name is neither compared nor sent. When the four settings are as before, the popup
    // closes without a request.
    if (settings(edited) == settings(teams.TeamData())) co_return Close();
    const auto saved =
        co_await TeamRequest::Ask(teams.EditTeamAsync(edited.BadgeIndex, edited.Description, edited.IsClosed, edited.MinLevel));
    // After an error the popup stays open with all that was entered, so he can try again.
    if (!saved.HasError()) Close(true);
}
