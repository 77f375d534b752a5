#pragma once

namespace Engine
{

/// Lets game time run so many times as fast while it lives. Those that live at once multiply, so that nobody undoes another's:
///     const TimeScale hurry(10);
class TimeScale
{
public:
    explicit TimeScale(float factor = 1);
    TimeScale(const TimeScale&) = delete;
    TimeScale& operator=(const TimeScale&) = delete;
    ~TimeScale();

    float Factor() const { return factor; }
    void SetFactor(float value);

private:
    static void Apply();

    float factor;
    TimeScale* next;
    static inline TimeScale* first = nullptr;
};

}
