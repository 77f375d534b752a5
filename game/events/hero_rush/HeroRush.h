#pragma once

#include "game/data/SavedValue.h"
#include "game/events/common/Contest.h"

namespace Custom
{

/// A week in which each cleared level counts within a group of players; the first three win a chest. The lobby offers it after
/// every other level until he has joined.
class HeroRush final : public Contest
{
public:
    static const Engine::Ref<HeroRush>& Instance();
    HeroRush() : Contest("MerrikRush", 35) {}

    bool CanJoin() const;
    bool HasJoined() const { return CurrentSeason() && Mine(); }
    bool IsInSight() const override { return IsUnlocked() && HasJoined(); }
    bool HasTile() const override { return HasJoined() || IsJoinable(); }

    void Score(); // after each cleared level
    Engine::Task<> OfferOnEntry();
    Engine::Task<> FinishOnEntry();

    static inline SavedValue<bool> KnowsTheRules{"HeroRushTutorialPlayed", InCloud};

    int GetTier(const Season& ranking) const override;
    bool IsTarget(const Season& ranking) const override { return ranking.rankingType == "rush"; }

private:
    std::string Where() const override { return "herorush"; }
    std::string Speaker() const override { return "HeroRushHelper"; }
    std::string JoinSpeaker() const override { return "HeroRushJoinPopup.OnClickContinue"; }
    void OnConfirmed() override;
    Engine::Task<> ShowState() override;
    Engine::Task<> ShowEnd(ContestResult result) override;
    Engine::Task<> ShowRefusal(std::string reason) override;
    Engine::Task<> Offer();

    bool hasJustDeclined = false;
};

}
