/*
 * Declares the popup for received gifts and the parameter that it is opened with, which carries
 * the rewards to draw and the sender's title and description.
 */
#pragma once

#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"
#include "ui_framework/widgets/CenterGridLayoutGroup.h"

struct PushGiftPopupParam
{
    // Must not be empty: OnWillEnter checks this and closes the popup again without drawing.
    RewardInfos rewardInfos;
    std::string title, description;
};

/// Shows the gifts that have come. However it is closed, the player has them.
class PushGiftPopup final : public Popup<PushGiftPopupParam>
{
    DESCRIBE(PushGiftPopup, BasePopupHandler, gridLayout, rewardDrawerHolder, rewardRoot, titleText, descriptionText)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;

private:
    void SetDescription(const std::string& description);
    void SetLayout(int count);

    Weak<Q7NModule::Utility::CenterGridLayoutGroup> gridLayout;
    Weak<RewardDrawerHolder> rewardDrawerHolder;
    Weak<Node> rewardRoot;
    Weak<Text> titleText, descriptionText;
};
