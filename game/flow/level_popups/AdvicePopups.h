#pragma once

#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/ui/Popup.h"

/// Offers help for a video, to a player who is about to try a level again. Every way out but the video is a refusal.
class FreeWithAdsAdvicePopupBase : public Popup<>
{
    DESCRIBE(FreeWithAdsAdvicePopupBase, BasePopupHandler, OnClickVideo, OnClickNoThanks)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    bool HandleClickOutside() const override { return true; }
    void OnClickOutside() override { HandleEscapeKey(); }
    void HandleEscapeKey() override;

    void OnClickVideo();
    void OnClickNoThanks();

protected:
    virtual void OnAfterVideo() = 0;
    virtual void OnNoThanks() = 0;
};

class FreeMovesAdvicePopup final : public FreeWithAdsAdvicePopupBase
{
    DESCRIBE(FreeMovesAdvicePopup, FreeWithAdsAdvicePopupBase)

protected:
    void OnAfterVideo() override { FreeMovesHelper::OnAfterVideo(); }
    void OnNoThanks() override { FreeMovesHelper::OnNoThanks(); }
};

class FreeBoosterAdvicePopup final : public FreeWithAdsAdvicePopupBase
{
    DESCRIBE(FreeBoosterAdvicePopup, FreeWithAdsAdvicePopupBase)

public:
    static bool CanShow(int levelIndex);

protected:
    void OnAfterVideo() override;
    void OnNoThanks() override { ++limit.NoThanksCount; }

private:
    static inline AdviceLimit limit;
};
