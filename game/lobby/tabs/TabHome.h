#pragma once

#include "game/lobby/banners/TopBannerController.h"
#include "game/lobby/TabTypes.h"

/// The tab on which the lobby opens: the episode's place, the side bar and the strip of banners.
class TabHome : public Q7NModule::Tab
{
    DESCRIBE(TabHome, Q7NModule::Tab, topBannerController)

public:
    /// That of the tab that was loaded last. The static operations only warn without one.
    [[clang::no_destroy]] static inline Weak<::TopBannerController> TopBannerController;
    static void RefreshTopBanner();
    static Task<> AsyncRefreshTopBanner();
    static void SetActiveTopBanner(bool active);

    Q7NModule::TabType GetTabType() const override { return CustomTabType::Home; }
    void OnWillLoadBy(Q7NModule::TabLoadType tabLoadType) override;
    void Refresh() override { RefreshTopBanner(); }

    void InitializeBanner();
    Task<> TaskQueueOnEnterTab() { return topBannerController->InitializeAsync(); }

private:
    Task<> InitializeBannerNextFrame();

    Weak<::TopBannerController> topBannerController;
};
