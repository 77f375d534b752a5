/*
 * Writes a team into the places that its template offers, and answers taps on the team's id and on
 * the info button. Each text and image is checked before it is filled, so one component serves
 * small and large templates. The last toast is remembered, so that it can be removed when the next
 * one comes or the component is disabled.
 */
#include "game/lobby/teams/TeamInfoHolder.h"

#include "engine/device/Clipboard.h"
#include "engine/text/AsWritten.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/Prelude.h"
#include "game/ui/TeamBadge.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/band/TeamDBController.h"

using namespace Custom;

REGISTER(TeamInfoHolder)

void TeamInfoHolder::Setup(const Q7NPlatform::Band::Team& team)
{
    if (team.Members.empty()) return;
    int score = 0;
    // The score is the sum of the members' levels: 300, 269 and 238 make 807.
    for (const auto& [id, member] : team.Members) score += member.Level;
    const std::pair<Weak<Text>&, std::string> places[] = {
        {teamNameText, AsWritten(team.Name)},
        {memberCountText, fmt::format("{}/{}", team.CurrentMemberCount, team.MaxMemberCount)},
        {descriptionText, AsWritten(team.Description)},
        {teamScoreText, std::to_string(score)},
        {reqLevelText, std::to_string(team.MinLevel)},
        {teamTypeText, BandMediator::GetTeamTypeText(team)},
        {teamIdText, team.UId}};
    // A template without one of these places simply goes without it.
    for (const auto& [place, words] : places)
        if (place) place->SetText(words);
    if (teamTypeIcon) teamTypeIcon->SetSprite(team.IsClosed ? "IconLock" : "IconLockOpen");
    const std::string badge = TeamBadge::SpriteName(team.BadgeIndex);
    const std::string lack = Format("TeamInfoHolder.Setup sprite is null!! | Controller_{0} | Idx_{1} | Img_{2} | Sprite_{3}",
                                    Q7NPlatform::Band::TeamDBController::Instance().Initialized(), team.BadgeIndex,
                                    badgeImage ? badgeImage->GetNode().Name() : "", badge);
    // Check comes first, so a lacking sprite is reported even where the template has no badge
    // image. The image then keeps what it showed before.
    if (Assertion::Check(Sprite::Exists(badge), lack) && badgeImage) badgeImage->SetSprite(badge);
}

void TeamInfoHolder::OnClickTeamId()
{
    // Copies what is written on the screen, so this needs a template that has a place for the id.
    Clipboard::Get().SetText(teamIdText->GetText());
    AbandonToast();
    toastMessage = ToastMessageAnim::ShowOnPopup(Localized("Copied!"), toastMessageRoot, ToastMessageAnim::TextColor::Brown, 1);
}

void TeamInfoHolder::AbandonToast()
{
    // A toast that has already ended is not abandoned again; only the reference to it is dropped.
    if (toastMessage && toastMessage->GetNode().IsActiveSelf()) toastMessage->Abandon();
    toastMessage = nullptr;
}

void TeamInfoHolder::OnClickInfo()
{
    TeamInfoPopup::OpenPopup(Q7NPlatform::Band::TeamDBController::Instance().TeamData().UId, "ByTeams").Start();
}
