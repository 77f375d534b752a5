#pragma once

#include "game/ui/Popup.h"

class RewardAdFailPopup final : public Popup<>
{
    DESCRIBE(RewardAdFailPopup, BasePopupHandler)
};

/// Makes up for videos that keep failing. It takes their zone, and is left only with the gift.
class RewardAdFailSorryPopup final : public Popup<std::string>
{
    DESCRIBE(RewardAdFailSorryPopup, BasePopupHandler, OnClickClaim)

public:
    void OnWillEnter() override { isClaimed = false; }
    void HandleEscapeKey() override { OnClickClaim(); }
    std::vector<Sample> Samples() const override { return {std::string("continue_1_1")}; }

    void OnClickClaim() { OnClaimReward().Start(); }

private:
    Engine::Task<> OnClaimReward();

    bool isClaimed = false;
};
