#pragma once

#include "ui_framework/SingletonComponent.h"

/// Lets the player hurry a long sequence: while one has asked for it, a touch makes game time run twice as fast.
class PageSpeedHandler : public SingletonComponent<PageSpeedHandler>
{
    DESCRIBE(PageSpeedHandler, Component)

public:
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
