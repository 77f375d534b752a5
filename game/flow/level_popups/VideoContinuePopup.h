#pragma once

#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/ui/Popup.h"

class RewardAdButton;

/// After a first video for more moves: ticks off those that were watched, and offers the next. However it closes, ContinueManager gives
/// the moves of them all.
class VideoContinuePopup : public Popup<Custom::ContinueManager::ContinueParameter>
{
    DESCRIBE(VideoContinuePopup, BasePopupHandler, checkIcons, moveBadges, shineRotates, showVideoRoot, showNonVideoRoot, desc,
             descCanvasGroup, rewardAdButton, OnClickVideo, OnClickPlay)

public:
    static constexpr float CheckOriginScale = 0.5f;

    void OnWillEnter() override;
    void OnDidEnter() override { AnimateCheck().Start(); }
    void OnDidLeave() override;
    std::vector<Sample> Samples() const override;

    void OnClickVideo();
    void OnClickPlay() { OnClickClose(); }

private:
    void RedrawBeforeAnimate(bool changeDescImmediately);
    std::string GetDescription() const;
    void SetRewardExposed();
    Task<> AnimateCheck();
    void OnRewardAdSuccess();

    // One for each video.
    std::vector<Weak<Image>> checkIcons;
    std::vector<Weak<Node>> moveBadges, shineRotates;

    Weak<Node> showVideoRoot, showNonVideoRoot;
    Weak<Text> desc;
    Weak<Opacity> descCanvasGroup;
    Weak<RewardAdButton> rewardAdButton;
    std::string chanceInfoZone;
};
