#pragma once

#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/rankings/RankingRow.h"

// For screens that show the rush in a way of their own.
namespace Custom
{

/// How long the rush still runs, by the phone's own clock.
class RushTimerHolder final : public Component
{
    DESCRIBE(RushTimerHolder, Component, timerText)

public:
    bool IsEnd() const { return destTime < DateTime::Now(); }
    /// An end that is past is told at once.
    void SetTimer(DateTime localEnd, std::function<void()> whenFinished = {});
    void TimerOff();

protected:
    void OnDisabled() override { counting.Renew(); }

private:
    Task<> Count(std::function<void()> whenFinished, Cancellation::Token token);

    Weak<Text> timerText;
    DateTime destTime;
    Cancellation counting;
};

/// The player's place on a trophy, "?" without one.
class RushTrophyHolder final : public Component
{
    DESCRIBE(RushTrophyHolder, Component, rankText)

public:
    void Setup(int rank) { rankText->SetText(rank < 1 ? "?" : std::to_string(rank)); }

private:
    Weak<Text> rankText;
};

/// The chest of a place, if it has one.
class RushRewardHolder final : public Component
{
    DESCRIBE(RushRewardHolder, Component, rewardImage)

public:
    Task<> Setup(int rank); // asks the service for the prizes; without an answer all stays as it was
    bool HasReward() const { return rewardImage->GetNode().IsActiveSelf(); }

private:
    Weak<Image> rewardImage;
};

/// Beside a row of the group: what its place wins.
class RushItem final : public Component
{
    DESCRIBE(RushItem, Component, row, rewardHolder)

public:
    void SetData(const Contest::Row& rival);

private:
    Weak<RankingRow> row;
    Weak<RushRewardHolder> rewardHolder;
};

}
