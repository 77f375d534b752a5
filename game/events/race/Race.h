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
    static constexpr const char* RaceKeyString = "zaffle3-race";
    static const Ref<Race>& Instance();
    Race() : Contest(RaceKeyString, 25) {}

    static constexpr int MinutesOfLives = 60; // for joining

    int Goal() const { return goal; } // levels
    bool IsLevelLeft() const; // are there enough to reach the goal?
    bool CanJoin() const; // may he race at all?
    bool IsInSight() const override;
    bool HasTile() const override;
    TimeSpan RemainTime() const override; // until he can join no more or, once he has, until the end

    Task<> ShowOnEntry();

    std::map<std::string, int> SeenScores; // where each balloon was when he last looked, by the racer's id, since two may have one name
    void RememberScores();

    int AllowedLocalServerScoreDiffWithBackup() const override { return goal; }
    int GetTier(const Season& ranking) const override;
    bool IsTarget(const Season& ranking) const override;

private:
    std::string Where() const override { return "BalloonRaceRewardPopup"; }
    std::string Speaker() const override { return "MerrikRaceHelper"; }
    bool MayJoin() const override;
    int LeastScoreForPrize() const override;
    bool EndsWithoutRanking() const override { return false; }
    void OnToldSeason(const Season& told) override;
    void OnJoined() override;
    void OnConfirmed() override;
    Q7NModule::Core::LockLook LeavingLook() const override;
    Task<> ShowState() override;
    Task<> ShowEnd(ContestResult result) override;
    Task<> ShowRefusal(std::string reason) override;
    Task<> Offer(bool isAgain = false);
    Task<> Welcome(bool hasLives = true);
    Task<> Finish();

    int goal = 15;
    bool hasTakenPrize = false; // of the race whose end he sees

    static inline SavedValue<int> LastOfferedSeason{"BALLOON_RACE_LAST_PLAYED_SEASON_START_TIME", InCloud};
    static inline SavedValue<std::string> WelcomedTo{"BALLOON_RACE_WELCOMED_TO", InCloud}; // the group that he has been welcomed to
};

}
