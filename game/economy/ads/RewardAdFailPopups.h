#pragma once

#include "game/ui/Popup.h"

class RewardAdFailPopup final : public Popup<>
{
    DESCRIBE(RewardAdFailPopup, BasePopupHandler)
};

/// Makes up for videos that keep failing. It takes their zone. The gift is the player's as soon as he sees it, and flies when he leaves.
class RewardAdFailSorryPopup final : public Popup<std::string>
{
    DESCRIBE(RewardAdFailSorryPopup, BasePopupHandler, OnClickClaim)

public:
    void OnWillEnter() override { Book(); }
    void HandleEscapeKey() override { OnClickClaim(); }
    std::vector<Sample> Samples() const override { return {std::string("continue_1_1")}; }

    void OnClickClaim() { OnClaimReward().Start(); }

private:
    void Book();
    Task<> OnClaimReward();

    bool isBooked = false;
};
