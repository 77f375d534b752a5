#pragma once

#include "engine/drawing/Image.h"
#include "engine/interface/InputField.h"
#include "game/Prelude.h"
#include "platform/band/Records.h"

/// What can be chosen of a team, for a new one and for the player's own: the template "TeamForm". Nothing of it is sent from here.
class TeamEditHolder : public Component
{
    DESCRIBE(TeamEditHolder, Component, teamName, teamDesc, nameTextLength, descTextLength, teamType, requiredLevelText, badgeFlag,
             OnChangedTeamName, OnChangedDescription, OnClickBadgeBrowse, OnClickTeamType, OnClickRequiredLevel)

public:
    static constexpr int LevelStep = 50;

    /// Of a team that exists the name stays: the service takes no other.
    void Setup(const Q7NPlatform::Band::Team& team);
    void UpdateInfoToDefault(); // all but the badge, for another new team

    /// The name without the blanks around it. While he writes they stay, for another word may follow.
    const Q7NPlatform::Band::Team& TeamData() const { return teamData; }
    /// Says so when something is written that must not be. Strictly, that includes single Korean letters in the name.
    bool IsSound(bool isStrict = false) const;

    void OnChangedTeamName(const std::string& words);
    void OnChangedDescription(const std::string& words);
    Task<> OnClickBadgeBrowse();
    void OnClickTeamType();
    void OnClickRequiredLevel(int steps);

private:
    void Show();

    Weak<InputField> teamName, teamDesc;
    Weak<Text> nameTextLength, descTextLength, teamType, requiredLevelText;
    Weak<Image> badgeFlag;
    Q7NPlatform::Band::Team teamData;
};
