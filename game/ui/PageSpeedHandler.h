#pragma once

#include "ui_framework/SingletonComponent.h"

/// Lets the player hurry a long sequence: while one has asked for it, a touch makes game time run twice as fast.
class PageSpeedHandler : public SingletonComponent<PageSpeedHandler>
{
    DESCRIBE(PageSpeedHandler, Component)

public:
    /// Asks for as long as it lives.
    struct Hurry
    {
        Hurry() { Instance().SpeedUpIfUserTouch(); }
        Hurry(const Hurry&) = delete;
        Hurry& operator=(const Hurry&) = delete;
        ~Hurry()
        {
            if (HasInstance()) Instance().SpeedDown();
        }
    };

    void SpeedUpIfUserTouch() { ++speedUpCall; }
    void SpeedDown(); // once for each of these; the last one ends the hurry
    void IgnoreTouch(bool isActive) { needToIgnoreTouch = isActive; }
    void Reset();

protected:
    void OnUpdate() override;

private:
    int speedUpCall = 0;
    bool needToIgnoreTouch = false;
};
