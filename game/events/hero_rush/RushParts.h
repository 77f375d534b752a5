#pragma once

#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/rankings/RankingRow.h"

// For screens that show the rush in a way of their own.
namespace Custom
{

/// How long the rush still runs, by the phone's own clock.
class RushTimerHolder final : public Engine::Component
{
    DESCRIBE(RushTimerHolder, Engine::Component, timerText)

public:
    bool IsEnd() const { return destTime < Engine::DateTime::Now(); }
    /// An end that is past is told at once.
    void SetTimer(Engine::DateTime localEnd, std::function<void()> whenFinished = {});
    void TimerOff();

protected:
    void OnDisabled() override { counting.Renew(); }

private:
    Engine::Task<> Count(std::function<void()> whenFinished, Engine::Cancellation::Token token);

    Engine::Weak<Engine::Text> timerText;
    Engine::DateTime destTime;
    Engine::Cancellation counting;
};

/// The player's place on a trophy, "?" without one.
class RushTrophyHolder final : public Engine::Component
{
    DESCRIBE(RushTrophyHolder, Engine::Component, rankText)

public:
    void Setup(int rank) { rankText->SetText(rank < 1 ? "?" : std::to_string(rank)); }

private:
    Engine::Weak<Engine::Text> rankText;
};

/// The chest of a place, if it has one.
class RushRewardHolder final : public Engine::Component
{
    DESCRIBE(RushRewardHolder, Engine::Component, rewardImage)

public:
    Engine::Task<> Setup(int rank); // asks the service for the prizes; without an answer all stays as it was
    bool HasReward() const { return rewardImage->GetNode().IsActiveSelf(); }

private:
    Engine::Weak<Engine::Image> rewardImage;
};

/// A row of the group that shows what its place wins.
class RushItem final : public RankingRow
{
    DESCRIBE(RushItem, RankingRow, rewardHolder)

public:
    void SetData(const Contest::Row& rival);

private:
    Engine::Weak<RushRewardHolder> rewardHolder;
};

}
