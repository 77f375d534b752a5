#pragma once

#include "platform/lives/IHeartController.h"

namespace Q7NModule::HeartSystem
{

/// The module's own controller, for lives without a wallet: all its state is in the player's store, and a window fills them.
class HeartController : public IHeartController
{
public:
    static constexpr std::string_view HeartCountKey = "HEART_SYSTEM_COUNT";

    /// A feature with lives of its own keeps them elsewhere.
    struct Keys
    {
        std::string_view Count = HeartCountKey, NextGainDate = ShortestGainDateKey, InfinityEndDate = InfinityTimeKey;
    };

    /// Its timer is running.
    static Engine::Ref<HeartController> Create(HeartInitializer initializer);
    explicit HeartController(HeartInitializer initializer) : HeartController(initializer, Keys()) {}
    HeartController(HeartInitializer initializer, Keys keys) : IHeartController(initializer), keys(keys) {}

    int GetCurrentHeartCount() override;
    DateTime GetNextGainHeartTime() override;
    void AddInfinityTime(int seconds, GainFrom gainFrom) override;

    bool IsTimerGoing() const { return tokenSource.has_value(); }
    void StartHeartTimer();
    void StopHeartTimer();

protected:
    DateTime Now() override;
    void Tick(bool hasWindowEnded) override;

private:
    void SetHeartCount(int count) override;
    void SetShortestGainDate(DateTime date) override;
    DateTime InfinityEndDateTime() override;
    void SetInfinityEndDateTime(DateTime date) override;

    const Keys keys;
    std::optional<Engine::Cancellation> tokenSource;
};

}
