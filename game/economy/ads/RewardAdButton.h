#pragma once

#include "game/ui/buttons/ButtonColorChanger.h"

/// A button that starts a rewarded video (template RewardAdButton). It turns grey once videos keep failing.
class RewardAdButton : public Engine::Component
{
    DESCRIBE(RewardAdButton, Engine::Component, buttonColorChanger, toastMessageParent, toastMessageSize)

public:
    static constexpr std::string_view AdDisabledTextKey = "REWARD_AD_IS_DISABLED_TOAST_MESSAGE";
    static void ShowDisabledToast(Engine::Node& parent, float fontSize);

    /// Its popup calls it when a video has failed.
    void RefreshRewardButton();
    void OnClickDeactivated() { ShowDisabledToast(toastMessageParent ? *toastMessageParent : GetNode(), toastMessageSize); }

private:
    Engine::Weak<ButtonColorChanger> buttonColorChanger;
    Engine::Weak<Engine::Node> toastMessageParent;
    float toastMessageSize = 25;
};
