#pragma once

#include "game/ui/buttons/ButtonColorChanger.h"

/// A button that starts a rewarded video (template RewardAdButton). It turns grey once videos keep failing.
class RewardAdButton : public Component
{
    DESCRIBE(RewardAdButton, Component, buttonColorChanger, toastMessageParent, toastMessageSize)

public:
    static constexpr std::string_view AdDisabledTextKey = "REWARD_AD_IS_DISABLED_TOAST_MESSAGE";
    static void ShowDisabledToast(Node& parent, float fontSize);

    /// Its popup calls it when a video has failed.
    void RefreshRewardButton();
    void OnClickDeactivated() { ShowDisabledToast(toastMessageParent ? *toastMessageParent : GetNode(), toastMessageSize); }

private:
    Weak<ButtonColorChanger> buttonColorChanger;
    Weak<Node> toastMessageParent;
    float toastMessageSize = 25;
};
