/*
 * Puts bundles at the edge of the lobby and counts down to the end of their offers. The list
 * entries name the icon templates for the side bar, and each icon then says through CanShow
 * whether it belongs there. A tap goes through BundleHelper to the bundle's popup, and the icon
 * redraws itself afterwards. All countdowns here get their time from RemainTimeOf, which asks the
 * bundle's controller.
 */
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "foundation/localization/LocalizationHelper.h"
#include "game/analytics/LogHelper.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/TimerManager.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/CalendarBundles.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/time/TextTimer.h"

static auto BundleIcon(int place, const char* templateName)
{
    // Keeps only the pointer, so the name must be a literal. The entry always answers; whether the
    // offer is on is the icon's own question.
    return ListEntry(SideBarController::Icons, place, [templateName] { return templateName; });
}

/// The one that does not end comes last, where a full column has no room.
static const decltype(BundleIcon(0, "")) bundleIcons[]{
    BundleIcon(100, "CupidSecretIcon"),     BundleIcon(101, "SantaGiftIcon"),       BundleIcon(102, "LimitedBundleIcon"),
    BundleIcon(103, "LuckyBundleIcon"),     BundleIcon(104, "WeekendBundleIcon"),   BundleIcon(105, "HalloweenBundleIcon"),
    BundleIcon(106, "ChristmasBundleIcon"), BundleIcon(107, "ValentineBundleIcon"), BundleIcon(108, "BeginnerBundleIcon"),
};

static TimeSpan RemainTimeOf(BundleType bundleType)
{
    const auto controller = BundleHelper::GetController(bundleType);
    // A bundle without a controller counts as ended, with a span of zero.
    return controller ? controller->GetRemainTime() : TimeSpan();
}

static const ListEntry countsToTheEndOfAnOffer(CountdownText::Ends, "Bundle", [](const std::string& type)
{
    BundleType bundleType = BundleType::None;
    // The text has to be the name of a BundleType, such as "Rescue". Anything else is reported,
    // and the countdown still gets an answer.
    if (!FromText(bundleType, type) || bundleType == BundleType::None)
        LogHelper::SendAssertLog("BundleTextTimer.Awake", fmt::format("the countdown to \"{}\" has invalid BundleType", type));
    return RemainTimeOf(bundleType);
});

/// For any layout that offers a bundle: its button's click opens the popup, and a countdown says how long the offer lasts.
class BundleUtilityComponent final : public Component
{
    DESCRIBE(BundleUtilityComponent, Component, bundleType, timerText, OnClick)

public:
    void OnClick() { BundleHelper::ShowPopup(bundleType); }

protected:
    void OnEnabled() override
    {
        // Hands over a function with the type bound to it instead of a fixed span, so the
        // remaining time comes from the controller whenever it is asked for.
        if (timerText) timerText->CountDown(std::bind_front(RemainTimeOf, bundleType));
    }

private:
    BundleType bundleType = BundleType::None;
    Weak<CountdownText> timerText;
};
REGISTER(BundleUtilityComponent)

/// A bundle at the edge of the lobby. Its template builds on BundleIcon, and may give it one of two looks.
class BundleIconHandler : public SideBarIcon
{
    DESCRIBE(BundleIconHandler, SideBarIcon, bundleType, beforeFirstClick, afterFirstClick, haveEverClicked, OnClick, Refresh)

public:
    bool CanShow() const override { return BundleHelper::CanShowIcon(bundleType); }
    // Among the offers the place of the node decides, so reordering the nodes reorders the icons.
    Order GetOrder() const override { return {Order::Offers, GetNode().SiblingIndex()}; }
    void Initialize() override
    {
        // A missing button is reported but does not stop the icon from being drawn.
        if (!GetNode().GetBelow<Button>(true))
            LogHelper::SendAssertLog(fmt::format("{0}.{1}.Start", ShortName(typeid(*this)), NameOf(bundleType)),
                                     GetNode().Name() + " does not have Button!");
        Refresh();
    }
    // Starts the redraw without waiting for it, so a caller cannot count on the new look when this
    // returns.
    void Refresh() { RedrawAsync().Start(); }

    Task<> RedrawAsync() override
    {
        co_await SideBarIcon::RedrawAsync();
        if (beforeFirstClick) beforeFirstClick->SetActive(!haveEverClicked);
        if (afterFirstClick) afterFirstClick->SetActive(haveEverClicked);
    }

    virtual void OnClick()
    {
        BundleHelper::ShowPopup(bundleType);
        Refresh();
    }

private:
    BundleType bundleType = BundleType::None;
    Weak<Node> beforeFirstClick, afterFirstClick;
    bool haveEverClicked = false;
};
REGISTER(BundleIconHandler)

/// Says "SALE" until it was tapped once, and counts down from then on.
class HalloweenBundleIcon final : public BundleIconHandler
{
    DESCRIBE(HalloweenBundleIcon, BundleIconHandler, iconText)

public:
    Task<> RedrawAsync() override
    {
        co_await BundleIconHandler::RedrawAsync();
        // The icon may be destroyed while the redraw above waits, and the label must not be
        // touched then.
        if (IsAlive()) UpdateLabel();
    }

    void OnClick() override
    {
        BundleIconHandler::OnClick();
        // The redraw that the base click starts may read the controller before the tap is recorded
        // here. So the label is updated once more afterwards, or it could go on saying "SALE".
        Controller().OnClickIcon();
        UpdateLabel();
    }

private:
    // Dereferenced without a check: the Halloween bundle must have its controller as long as this
    // icon is in use.
    static HalloweenBundleController& Controller() { return *BundleHelper::GetController<HalloweenBundleController>(); }

    void UpdateLabel()
    {
        const bool countsDown = Controller().HaveEverClickedIcon();
        // The countdown is off while "SALE" stands there. Once it is on, it supplies the text, and
        // nothing is written here.
        GetNode().Get<CountdownText>()->SetEnabled(countsDown);
        if (!countsDown) iconText->SetText(Localized("SALE"));
    }

    Weak<Text> iconText;
};
REGISTER(HalloweenBundleIcon)
