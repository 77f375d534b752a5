#pragma once

#include "game/data/SavedValue.h"
#include "game/events/common/Contest.h"

namespace Custom
{

/// Five balloons, which rise with each level that their players clear; the first three at the top have a prize. The lobby offers a race
/// once a season, and after its end the next one.
class Race final : public Contest
{
public:
    static const Engine::Ref<Race>& Instance();

    static constexpr int UnlockLevel = 25; // so many must be cleared
    static constexpr int MinutesOfLives = 60; // for joining

    int Goal() const; // levels
    bool IsUnlocked() const;
    bool CanStart() const; // are there levels enough to reach the goal?
    bool IsInSight() const; // at the lobby's edge and among the events

    Engine::Task<> ShowOnEntry();
    std::map<std::string, int> SeenScores; // where each balloon was when he last looked, by the racer's id

    std::string Key() const override { return "zaffle3-race"; }
    int AllowedLocalServerScoreDiffWithBackup() const override { return Goal(); }
    int GetTier(const Season& ranking) const override;
    bool IsTarget(const Season& ranking) const override;

private:
    std::string Where() const override { return "balloon_race"; }
    Engine::Task<> ShowState() override;
    Engine::Task<> ShowEnd(Engine::Ref<Group> standings, RewardInfos prize) override;
    Engine::Task<> Offer(bool isAfterAPrize);
    Engine::Task<> Welcome();
    Engine::Task<> Finish();

    static inline SavedValue<int> LastOfferedSeason{"BALLOON_RACE_LAST_PLAYED_SEASON_START_TIME", InCloud};
    static inline SavedValue<std::string> WelcomedTo{"BALLOON_RACE_WELCOMED_TO", InCloud}; // the group for which he has had his lives
};

}
