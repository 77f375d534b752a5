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

/// Beside a row of the group: what its place wins.
class RushItem final : public Engine::Component
{
    DESCRIBE(RushItem, Engine::Component, row, rewardHolder)

public:
    void SetData(const Contest::Row& rival);

private:
    Engine::Weak<RankingRow> row;
    Engine::Weak<RushRewardHolder> rewardHolder;
};

}
