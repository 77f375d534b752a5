#pragma once

#include "engine/drawing/Image.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/Step.h"

namespace UITutorial
{

/// Walks the player through steps on top of the other screens, and closes itself after the last:
///     co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>(steps);
class UITutorialPopup : public Popup<std::vector<Step>>
{
    DESCRIBE(UITutorialPopup, BasePopupHandler, curtain, tapToContinue, shineEffect, finger, fingerCanvas, messageRoot)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnWillLeave() override;
    bool UseBlocker() const override { return false; }
    bool AutoSetSortingOrder() const override { return false; }
    bool CanEscape() const override;
    void HandleEscapeKey() override { escapeTriggered = true; }
    std::vector<Sample> Samples() const override;

    void SetTrigger(const std::string& key) { triggeredKey = key; }
    bool EscapeTriggered() const { return escapeTriggered; }

protected:
    void OnDestroyed() override;

private:
    void InitUI();
    Task<> ShowAsyncAndClose(std::vector<Step> steps);
    Task<> PlayAsync(Step step, Cancellation::Token token);
    void PlaceShine(const Step& step);
    void PlaceFinger(const Step& step);
    Task<> ChangeCurtain(bool isShown);
    Task<> WaitForPlayer(Step step, bool pointsAtSomething, Cancellation::Token token);

    Weak<Image> curtain;
    Weak<Node> tapToContinue, shineEffect, finger, messageRoot;
    Weak<Engine::Canvas> fingerCanvas;
    std::string triggeredKey; // kept until the running step ends, so that an early trigger counts
    bool escapeTriggered = false, hasSteps = false;
    Cancellation open;
};

}
