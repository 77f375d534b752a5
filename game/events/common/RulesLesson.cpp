/*
 * Opens a tutorial popup that points at the rules button, after a short wait in which the screen
 * is locked, and finishes when the popup's task does.
 */
#include "game/events/common/RulesLesson.h"

#include "game/ui/PopupUtility.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

Task<> PointAtRules(BasePopupHandler& screen, Node& button, std::string words, Vector2 wordsAt, std::function<void()> whenKnown,
                    bool allowedToTouchOtherPlace)
{
    {
        // The lock ends with this block, before the popup opens, because the player has to touch
        // that.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.3, screen.WhileInUse());
    }
    UITutorial::Step step;
    step.showCurtain = step.enableTouchOnMask = true;
    step.showOnMask = &button;
    step.message = std::move(words);
    step.messagePosition = wordsAt;
    step.fingerPosition = button.Position();
    step.triggerKey = screen.GetName();
    step.callbackAfter = std::move(whenKnown);
    step.allowedToTouchOtherPlace = allowedToTouchOtherPlace;
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
}
