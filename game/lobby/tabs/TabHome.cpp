/*
 * Loads the home tab and its strip of banners. At the lobby's start the strip is set up a frame
 * later, and at later loads at once, together with a redraw of the side bar. The static operations
 * act on the controller that the last load has stored.
 */
#include "game/lobby/tabs/TabHome.h"

#include "engine/core/Clock.h"
#include "foundation/utility/TimeTracker.h"
#include "game/lobby/side_bar/SideBarController.h"

using Q7NModule::Utility::ANRLoggingTimeTracker;

REGISTER(TabHome)

void TabHome::OnWillLoadBy(Q7NModule::TabLoadType tabLoadType)
{
    {
        // The inner block ends the tracker's life, so the banner's work below is not counted in.
        const auto tracker = ANRLoggingTimeTracker::Get("TabHome.OnWillLoad:: base.OnWillLoad");
        OnWillLoad();
    }
    if (tabLoadType == Q7NModule::TabLoadType::OnInitialize) InitializeBannerNextFrame().Start();
    else
    {
        InitializeBanner();
        SideBarController::RedrawAll();
    }
    // The static entry is set last; InitializeBanner uses the member and does not depend on it.
    TopBannerController = topBannerController;
}

Task<> TabHome::InitializeBannerNextFrame()
{
    co_await Frame.Next(WhileInUse());
    InitializeBanner();
}

void TabHome::InitializeBanner()
{
    const auto tracker = ANRLoggingTimeTracker::Get("TabHome.OnWillLoad::InitializeBanner");
    topBannerController->Initialize();
}

void TabHome::RefreshTopBanner()
{
    Guard([] { TopBannerController->Initialize(); });
}

Task<> TabHome::AsyncRefreshTopBanner() { co_await TopBannerController->InitializeAsync(); }

void TabHome::SetActiveTopBanner(bool active)
{
    Guard([&] { TopBannerController->SetActive(active); });
}
