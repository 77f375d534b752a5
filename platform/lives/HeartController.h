#pragma once

#include "platform/lives/IHeartController.h"

namespace Q7NModule::HeartSystem
{

/// The module's own controller, for a game without a wallet: all its state is in the player's store, and a window fills the lives.
class HeartController final : public IHeartController
{
public:
    static constexpr std::string_view HeartCountKey = "HEART_SYSTEM_COUNT";

    /// Its timer is running.
    static Engine::Ref<HeartController> Create(HeartInitializer initializer);
    explicit HeartController(HeartInitializer initializer) : IHeartController(initializer) {}

    int GetCurrentHeartCount() override;
    DateTime GetNextGainHeartTime() override;
    void AddInfinityTime(int seconds, GainFrom gainFrom) override;

    bool IsTimerGoing() const { return tokenSource.has_value(); }
    void StartHeartTimer();
    void StopHeartTimer();

private:
    DateTime Now() override;
    void SetHeartCount(int count) override;
    void SetShortestGainDate(DateTime date) override;
    DateTime InfinityEndDateTime() override;
    void SetInfinityEndDateTime(DateTime date) override;
    void Tick(bool hasWindowEnded) override;

    std::optional<Engine::Cancellation> tokenSource;
};

}
