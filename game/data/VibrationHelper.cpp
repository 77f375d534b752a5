#include "game/data/VibrationHelper.h"

#include "engine/core/Clock.h"

Engine::Task<> VibrationHelper::VibrateRepeat(int repeatCount, Interval interval, Power power)
{
    constexpr float Seconds[] = {0.05f, 0.1f, 0.2f};
    for (int i = 0; i < repeatCount; ++i)
    {
        if (i > 0) co_await Engine::Frame.Delay(Seconds[int(interval)]);
        Vibrate(power);
    }
}
