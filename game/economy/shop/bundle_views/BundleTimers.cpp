/*
 * Shows the time left of a bundle's offer, as a text timer or as a label beside a button that
 * opens the bundle's popup. Both ask the controller through RemainTimeOf each time, so they keep
 * no end date that could grow old.
 */
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/analytics/LogHelper.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/TimerManager.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/ui/time/TextTimer.h"

using namespace Engine;

static TimeSpan RemainTimeOf(BundleType bundleType)
{
    const auto controller = BundleHelper::GetController(bundleType);
    // No controller means no offer, which reads as zero time left.
    return controller ? controller->GetRemainTime() : TimeSpan();
}

/// How long a bundle is still on offer.
class BundleTextTimer final : public TextTimer
{
    DESCRIBE(BundleTextTimer, TextTimer, bundleType)

protected:
    void OnCreated() override
    {
        // Reports a template in which the type was left at None; the timer is created all the
        // same.
        if (bundleType == BundleType::None) LogHelper::SendAssertLog("BundleTextTimer.Awake", GetNode().Name() + " has invalid BundleType");
    }

    TimeSpan GetRemainTime() override { return RemainTimeOf(bundleType); }

private:
    BundleType bundleType = BundleType::None;
};
REGISTER(BundleTextTimer)

/// A button to a bundle's popup, and a countdown that stays at zero. Either may be left out.
class BundleUtilityComponent final : public Component
{
    DESCRIBE(BundleUtilityComponent, Component, openPopupButton, timerText, bundleType)

protected:
    void OnCreated() override
    {
        // Added once on creation, not on every enabling, where a second listener would open the
        // popup twice.
        if (openPopupButton) openPopupButton->Clicked.Add(*this, [this] { BundleHelper::ShowPopup(bundleType); });
    }

    void OnEnabled() override
    {
        RegularEventInvoker::Worker::DoEverySecond.Add(*this, &BundleUtilityComponent::UpdateTimerText);
        // Writes the time at once, or the label would keep its old text until the next second's
        // call.
        UpdateTimerText();
    }

    // Pairs with OnEnabled, so a hidden label costs no work each second.
    void OnDisabled() override { RegularEventInvoker::Worker::RemoveEvent(*this); }

private:
    void UpdateTimerText()
    {
        if (timerText) timerText->SetText(Utility::TimerManager::TimeToString(RemainTimeOf(bundleType)));
    }

    Weak<Button> openPopupButton;
    Weak<Text> timerText;
    BundleType bundleType = BundleType::None;
};
REGISTER(BundleUtilityComponent)
