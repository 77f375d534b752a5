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
    static const Ref<HeroRush>& Instance();
    HeroRush() : Contest("MerrikRush", 35) {}

    bool CanPlay() const; // so that his levels count, once he has joined
    bool CanJoin() const;
    bool HasJoined() const { return CurrentSeason() && Mine(); }
    bool IsInSight() const override { return IsUnlocked() && IsTold() && Mine(); }
    bool HasTile() const override { return HasJoined() || IsJoinable(); }

    Task<> ClearLevel();
    Task<> OfferOnEntry();
    Task<> FinishOnEntry();
    Task<> Open() override;
    Task<> ShowState() override; // as far as it is known

    // ---- from its result

    using Contest::Settle; // claims the prize, and opens its chest
    Task<> Finish(); // for who has none to claim

    static inline SavedValue<bool> KnowsTheRules{"HeroRushTutorialPlayed", InCloud};

    int GetTier(const Season& ranking) const override;
    bool IsTarget(const Season& ranking) const override { return ranking.rankingType == "rush"; }

private:
    std::string Where() const override { return "herorush"; }
    std::string Speaker() const override { return "HeroRushHelper"; }
    std::string JoinSpeaker() const override { return "HeroRushJoinPopup.OnClickContinue"; }
    void OnConfirmed() override;
    void TellNotJoined() const override;
    Task<> ShowEnd(ContestResult result) override;
    Task<> ShowRefusal(std::string reason) override;
    Task<> Offer();
    Task<> ShowResult();
    Task<> ShowResultOrWhatFollows();

    bool hasJustDeclined = false;
};

}
