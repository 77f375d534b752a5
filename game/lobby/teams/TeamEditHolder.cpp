/*
 * Holds a working copy of a team together with the form that edits it. Setup fills both; the
 * handlers change the copy and then call Show, which writes the counters, badge, type and level
 * from it. The owner asks IsSound and then reads TeamData. An empty UId marks a team that does not
 * exist yet, and only then can the name be written and is it checked.
 */
#include "game/lobby/teams/TeamEditHolder.h"

#include "engine/core/Words.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/profile/BadWordFilter.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/SelectBadgePopup.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/TeamBadge.h"

using namespace Custom;

REGISTER(TeamEditHolder)

void TeamEditHolder::Setup(const Q7NPlatform::Band::Team& team)
{
    teamData = team;
    teamName->SetInteractable(team.UId.empty());
    teamName->SetValue(team.Name, false);
    teamDesc->SetValue(team.Description, false);
    Show();
}

// Only the badge is carried over. The UId is empty again, so the name can be written.
void TeamEditHolder::UpdateInfoToDefault() { Setup({.BadgeIndex = teamData.BadgeIndex}); }

bool TeamEditHolder::IsSound(bool isStrict) const
{
    const bool isNew = teamData.UId.empty();
    const bool isRefused = isStrict ? !BadWordFilter::IsAllowedAsName(teamData.Name) : BadWordFilter::IsContainBadWord(teamData.Name);
    // The name of an existing team cannot be changed here, so it does not stop the saving of other
    // settings. If name and description are both refused, the notice is about the name.
    const std::string notice = isNew && isRefused                                      ? TeamTexts::InvalidName()
                               : BadWordFilter::IsContainBadWord(teamData.Description) ? TeamTexts::InvalidDescription()
                                                                                       : "";
    if (!notice.empty()) MessageBoxAnim::ShowText(notice, 1000, 1);
    return notice.empty();
}

void TeamEditHolder::Show()
{
    const auto length = [](const InputField& field, const std::string& words)
    { return fmt::format("{}/{}", CountCharacters(words), field.MostCharacters()); };
    nameTextLength->SetText(length(*teamName, teamData.Name));
    descTextLength->SetText(length(*teamDesc, teamData.Description));
    badgeFlag->SetSprite(TeamBadge::SpriteName(teamData.BadgeIndex));
    teamType->SetText(BandMediator::GetTeamTypeText(teamData));
    requiredLevelText->SetText(std::to_string(teamData.MinLevel));
}

void TeamEditHolder::OnChangedTeamName(const std::string& words)
{
    // Only the copy is trimmed, and the counter follows the copy: a field with "Abc " counts 3.
    teamData.Name = Trim(words);
    Show();
}

void TeamEditHolder::OnChangedDescription(const std::string& words)
{
    teamData.Description = words;
    Show();
}

Task<> TeamEditHolder::OnClickBadgeBrowse()
{
    const auto badge = co_await PopupUtility::ShowAsync<SelectBadgePopup>(teamData.BadgeIndex);
    // The form may have gone while the popup was open; this ends the task before its fields are
    // touched.
    WhileInUse().ThrowIfCancelled();
    if (badge) teamData.BadgeIndex = *badge;
    Show();
}

void TeamEditHolder::OnClickTeamType()
{
    teamData.IsClosed = !teamData.IsClosed;
    Show();
}

/// Not beyond what the player has cleared himself.
void TeamEditHolder::OnClickRequiredLevel(int steps)
{
    // Steps of 50 that stop at zero: one down from 0 stays 0, and one up from 50 asks for 100,
    // which is refused when the player has cleared 99.
    const int wanted = std::max(teamData.MinLevel + steps * LevelStep, 0);
    // Only a step up is checked, so a player who is behind the team's present level can still
    // lower it.
    if (steps > 0 && PlayerInfo::HighestClearedLevelIndex() < wanted)
        return void(MessageBoxAnim::ShowText(Localized("TEAM_LEVEL_TOO_HIGH", wanted), 1000, 1));
    teamData.MinLevel = wanted;
    Show();
}
