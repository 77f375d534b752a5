#pragma once

#include "ui_framework/pages/PageController.h"

/// The game's pages: each visit makes one anew from its template, and leaving it ends it.
class CustomPageController : public Q7NModule::Thimbrel::PageInstantiateController
{
public:
    /// Runs the steps of the current page again, without making it anew.
    void Refresh(std::any param) override;

private:
    Engine::Task<> RefreshAsync(std::any param);
};

/// Base of the game's pages.
class CustomPageHandler : public Q7NModule::Thimbrel::PageHandler
{
    DESCRIBE(CustomPageHandler, Q7NModule::Thimbrel::PageHandler)

public:
    void OnWillEnter(const std::any&) override { Initialize(); }

protected:
    virtual void Initialize() {}
};
