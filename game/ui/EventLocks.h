#pragma once

#include "engine/text/Text.h"

// Both tell from which level on a feature is open; they take the number of levels that must be cleared.

class EventLockBanner : public Engine::Component
{
    DESCRIBE(EventLockBanner, Component, unlockText)

public:
    void SetActive(bool isActive, int unlockLevelIndex = -1);

private:
    Engine::Weak<Engine::Text> unlockText;
};

class EventLockButton : public Engine::Component
{
    DESCRIBE(EventLockButton, Component, levelText, OnClickSelf)

public:
    void SetActive(bool isActive, int unlockLevelIndex);
    void OnClickSelf();

private:
    Engine::Weak<Engine::Text> levelText;
};
