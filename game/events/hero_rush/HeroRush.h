#pragma once

#include "game/data/SavedValue.h"
#include "game/events/common/Contest.h"

namespace Custom
{

/// A week in which each cleared level counts within a group of players; the first three win a chest. The lobby offers it after every level
/// until he has joined.
class HeroRush final : public Contest
{
public:
    static const Engine::Ref<HeroRush>& Instance();

    static constexpr int UnlockLevel = 35; // so many must be cleared

    bool IsUnlocked() const;
    bool CanJoin() const;
    bool HasJoined() const { return CurrentSeason() && Mine(); }

    void Score(); // after each cleared level
    Engine::Task<> OfferOnEntry();
    Engine::Task<> FinishOnEntry();

    static inline SavedValue<bool> KnowsTheRules{"HeroRushTutorialPlayed", InCloud};

    std::string Key() const override { return "MerrikRush"; }
    int GetTier(const Season& ranking) const override;
    bool IsTarget(const Season& ranking) const override { return ranking.rankingType == "rush"; }

private:
    std::string Where() const override { return "herorush"; }
    Engine::Task<> ShowState() override;
    Engine::Task<> ShowEnd(Engine::Ref<Group> standings, RewardInfos prize) override;
    Engine::Task<> Offer();
};

}
