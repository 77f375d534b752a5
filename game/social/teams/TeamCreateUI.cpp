/*
 * Founds a team from what the form holds. The checks run in turn and the first that fails ends the
 * attempt, before the service is asked; success is told through Founded, on which the popup closes
 * with the new team.
 */
#include "game/social/teams/TeamCreateUI.h"

#include "engine/core/Random.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/TeamBadge.h"
#include "platform/band/TeamDBController.h"

using namespace Custom;
using Q7NPlatform::Band::Team, Q7NPlatform::Band::TeamDBController;

REGISTER(TeamCreateUI)
REGISTER(TeamCreatePopup)

void TeamCreateUI::OnCreated() { teamEditHolder->Setup({.BadgeIndex = Random::Range(0, TeamBadge::Count)}); }
void TeamCreateUI::Redraw() { createButtonTM->SetText(TeamDBController::Instance().GetTeamCreatePriceText()); }

/// The price goes with the answer that the team is there.
Task<> TeamCreateUI::OnClickCreate()
{
    auto& teams = TeamDBController::Instance();
    const Team team = teamEditHolder->TeamData();
    if (const std::string refusal = IsTooShort(team.Name) ? TeamTexts::NameTooShort() : teams.GetBand().BeforeCreateMyTeam();
        !refusal.empty())
    {
        MessageBoxAnim::ShowText(refusal, 1000, 1);
        co_return;
    }
    if (isInPopup && !teamEditHolder->IsSound(true)) co_return;
    // Only a player whom the service does not know yet is asked for a name. An empty answer ends
    // the attempt and leaves the form as it is.
    if (!teams.IsMyUserExist() && (co_await PopupUtility::ShowAsync<InputNamePopup>()).empty()) co_return;
    if (!isInPopup && !teamEditHolder->IsSound()) co_return;
    const auto founded =
        co_await TeamRequest::Ask(teams.CreateMyTeamAsync(team.Name, team.Description, team.BadgeIndex, team.MinLevel, team.IsClosed));
    if (founded.HasError()) co_return;
    // Reached only on success, so a failed attempt keeps his entries. It comes before Founded,
    // whose listeners may close the popup.
    teamEditHolder->UpdateInfoToDefault();
    Founded(founded.data);
}

auto TeamCreatePopup::Samples() const -> std::vector<Sample>
{
    // The form reads its price from the team service, so the sample starts that first.
    return {Sample({}, [] { TabTeam::ServiceStart.Run(); })};
}
