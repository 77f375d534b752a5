#pragma once

#include "game/flow/level_popups/HangingBadge.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/LevelKind.h"
#include "game/ui/Popup.h"

class BannerStrip;
class CoinShower;
class TitleHolder;

/// The feast after a win. Its buttons come once the star has landed. True when the player goes on with the next level.
class ClearPopup : public Popup<Custom::GameEndResult, bool>
{
    DESCRIBE(ClearPopup, BasePopupHandler, titleHolder, nextButtonText, quitButton, nextButton, panel, starRect, shineRect, celebration,
             coins, bundleBanners, ribbonText, greatWins, fireworks, OnClickNext, OnClickQuit)

public:
    /// Shows it, and leads to the lobby; the first levels follow each other directly.
    static Task<Custom::WayOn> ShowClearPopup(Custom::GameEndResult result, Cancellation::Token whileInLevel);

    /// What else there is to celebrate, once the star has landed. The buttons come after it.
    static inline OrderedList<Task<>()> Celebrations;
    static inline OrderedList<bool()> HasCelebration; // whether one is due: nothing can be touched before it

    void OnWillEnter() override;
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

    void OnClickNext() { Close(true); }
    void OnClickQuit() { Close(false); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowCheer();
    void UpdatePopupInfo();
    Task<> UpdatePopupInfoAfterEnterAnimation();
    Task<> UpdateStars();
    void OnStarLanded();
    void UpdateButtonVisibility(bool visible);
    void UpdateBanner();

    Weak<TitleHolder> titleHolder;
    Weak<Text> nextButtonText, ribbonText;
    Weak<Node> quitButton, nextButton, panel, starRect, shineRect, celebration, fireworks;
    std::vector<Weak<Node>> greatWins; // the figures of a hard level, a narrow win and a streak
    Weak<CoinShower> coins;
    Weak<BannerStrip> bundleBanners;

    int levelIndex = 0;
    PopupBadge badge;
};
