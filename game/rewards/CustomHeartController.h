#pragma once

#include "game/Prelude.h"
#include "platform/lives/HeartSystemHelper.h"

using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;

/// The game's lives: five at most and one each half hour, counted in the wallet. A window of unlimited lives leaves the count alone.
class CustomHeartController final : public Q7NModule::HeartSystem::IHeartController
{
public:
    static constexpr int RefillPrice = 900; // coins
    static constexpr int DailyShowVideoCountLimit = 3;

    /// Its timer is running.
    static Ref<CustomHeartController> Create();
    CustomHeartController() : IHeartController({.MaxHeartCount = 5, .GainHeartSeconds = 1800}) {}

    int GetCurrentHeartCount() override;
    void GainHeart(int count, GainFrom gainFrom) override;
    void UseHeart(int count) override;
    void AddInfinityTime(int seconds, GainFrom gainFrom) override;
    bool IsAnyHeart() override { return GetCurrentHeartCount() >= 1 || IsInfinityTime(); }

    /// Stands still while the lives that fill the bar are on their way to it.
    TimeSpan GetRemainGainHeartTimeSpan() override;
    /// A date that lies too far ahead, as after the clock was set back, is pulled in.
    DateTime GetNextGainHeartTime() override;

private:
    DateTime Now() override;
    void SetHeartCount(int count) override;
    void SetShortestGainDate(DateTime date) override;
    DateTime InfinityEndDateTime() override;
    void SetInfinityEndDateTime(DateTime date) override;
    void Tick(bool hasWindowEnded) override;
    void Regenerate();

    Cancellation tokenSource;
    std::optional<int> cachedHeartCount; // until somebody else changes the wallet's
    TimeSpan cachedSpan;
};
