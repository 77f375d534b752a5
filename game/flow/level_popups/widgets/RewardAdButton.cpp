/*
 * Shows the toast for a disabled ad under the node and in the font size that the caller gives, and
 * sets the state of the button through its colour changer.
 */
#include "game/flow/level_popups/widgets/RewardAdButton.h"

#include "game/Prelude.h"
#include "game/ui/ToastMessageAnim.h"

using namespace Engine;

REGISTER(RewardAdButton)

void RewardAdButton::ShowDisabledToast(Node& parent, float fontSize)
{
    ToastMessageAnim::Show(Localized(AdDisabledTextKey), fontSize, parent, ToastMessageAnim::TextColor::Purple, "", 1);
}

void RewardAdButton::RefreshRewardButton()
{
    if (bool(false)) buttonColorChanger->SetEnabled(false, [this] { OnClickDeactivated(); });
    else buttonColorChanger->SetEnabled(true);
}
