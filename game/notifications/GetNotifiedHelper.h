#pragma once

#include "game/ui/Popup.h"

/// Asks whether the game's notifications may be switched on. True when they may.
class GetNotifiedPopup : public Popup<Nothing, bool>
{
    DESCRIBE(GetNotifiedPopup, BasePopupHandler, OnClickSure)

public:
    bool HandleClickOutside() const override { return true; }
    void OnClickSure();
};

/// When the lives have run out.
class GetNotifiedHeartPopup final : public GetNotifiedPopup
{
    DESCRIBE(GetNotifiedHeartPopup, GetNotifiedPopup)
};

/// After an episode's reward.
class GetNotifiedRecommendPopup final : public GetNotifiedPopup
{
    DESCRIBE(GetNotifiedRecommendPopup, GetNotifiedPopup)
};

/// Shows each of the two once, to a player whose notifications are off and who comes back from a level.
class GetNotifiedHelper
{
public:
    static constexpr int RecommendFromLevel = 60; // cleared

    static bool CanShow();
    static Task<> ExposeHeartPopupIfCan();
    static Task<> ExposeRecommendPopupIfCan(); // not on the day of the other

    static void ResetAll();

private:
    static bool CanShowHeartPopup();
    static bool CanShowRecommendPopup();
};
