#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

// Both tell from which level on a feature is open; they take the number of levels that must be cleared.

class EventLockBanner : public Component
{
    DESCRIBE(EventLockBanner, Component, unlockText)

public:
    void SetActive(bool isActive, int unlockLevelIndex = -1);

private:
    Weak<Text> unlockText;
};

class EventLockButton : public Component
{
    DESCRIBE(EventLockButton, Component, levelText, OnClickSelf)

public:
    void SetActive(bool isActive, int unlockLevelIndex);
    void OnClickSelf();

private:
    Weak<Text> levelText;
};
