#pragma once

#include "game/rewards/RewardManager.h"
#include "game/ui/Popup.h"

/// Makes up for lives that were lost on their way: coins, and a full box. They are his as soon as it opens.
class HeartApologizePopup : public Popup<>
{
    DESCRIBE(HeartApologizePopup, BasePopupHandler)

public:
    static constexpr GainWhere Gain{"Apologize"};

    void OnWillEnter() override { RewardManager::Claim({{RewardInfo::Coin(100), RewardInfo::HeartInBox(10)}, "heart_apologize", Gain}); }
};
