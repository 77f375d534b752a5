#pragma once

#include "game/Prelude.h"
#include "ui_framework/pages/PageController.h"

/// The game's pages: each visit makes one anew from its template, and leaving it ends it. A step of a page that fails does not stop the
/// change, and a page that does not exist leaves the current one on the screen.
class CustomPageController : public Q7NModule::Thimbrel::BasePageController
{
public:
    /// Runs the steps of the current page again, without making it anew; after the change that is under way.
    void Refresh(std::any param) override { RefreshInPlace(std::move(param)).Start(); }

protected:
    using PageHandler = Q7NModule::Thimbrel::PageHandler;

    bool CanLoad(const std::string& pageName) override;
    Ptr<PageHandler> LoadPage(const std::string& pageName) override;
    void UnloadPage(PageHandler& page) override { page.Destroy(); }
    void TakeOffBackKey(PageHandler& page) override;

    void InvokeOnWillEnter(PageHandler& page, const std::any& param) override;
    void InvokeOnDidEnter(PageHandler& page, const std::any& param) override;
    void InvokeOnWillLeave(PageHandler& page) override;
    void InvokeOnDidLeave(PageHandler& page) override;
};
