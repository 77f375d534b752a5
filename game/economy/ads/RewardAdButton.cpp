/*
 * Switches the button between its normal state and a disabled one whose tap shows a toast,
 * following RewardAdHelper's failure count at the moment of each refresh.
 */
#include "game/economy/ads/RewardAdButton.h"

#include "game/economy/ads/RewardAdHelper.h"
#include "game/Prelude.h"
#include "game/ui/ToastMessageAnim.h"

REGISTER(RewardAdButton)

void RewardAdButton::ShowDisabledToast(Node& parent, float fontSize)
{
    ToastMessageAnim::Show(Localized(AdDisabledTextKey), fontSize, parent, ToastMessageAnim::TextColor::Purple, "", 1);
}

void RewardAdButton::RefreshRewardButton()
{
    if (RewardAdHelper::IsRewardAdDisabled()) buttonColorChanger->SetEnabled(false, [this] { OnClickDeactivated(); });
    else buttonColorChanger->SetEnabled(true);
}
