#pragma once

#include "game/ui/TeamBadge.h"
#include "platform/band/Band.h"

/// What teams are in this game: open from a level on, a new one costs coins, and lives go into the box.
class CustomBand : public Q7NPlatform::Band::Band
{
public:
    static constexpr int UnlockLevel = 22, TeamCreatePrice = 100;

    int CurrentLevel() const override;
    bool IsOpen() const override { return CurrentLevel() >= UnlockLevel; }

    std::string BeforeRequestHeart() override;
    std::string BeforeCreateMyTeam() override;
    void AfterCreateMyTeam(const Q7NPlatform::Band::Team& team) override;
    bool AfterReceiveHeart(const Q7NPlatform::Band::Heart& heart) override;
    void AfterSendHeart() override;

    std::string GetTeamCreatePriceText() const override;
    std::string GetUnlockText() const override;
    std::string GetTeamBadgeSpriteKey(int badgeIndex) const override { return TeamBadge::SpriteName(badgeIndex); }
    std::string GetMemberJoinedSystemMessage(std::string_view user) const override { return fmt::format("{} has joined the team!", user); }
};
