#pragma once

#include "ui_framework/pages/PageManager.h"
#include "ui_framework/TypedScreen.h"

/// What the game's pages share. The back key comes to OnEscape while no popup is open.
class CustomPageHandler : public Q7NModule::Thimbrel::PageHandler, public Q7NModule::Thimbrel::ITypedScreen
{
    DESCRIBE(CustomPageHandler, Q7NModule::Thimbrel::PageHandler)

public:
    // A page's own steps, with OnWillLeave and OnDidLeave; none needs to call this class's.
    virtual void OnWillEnter() {}
    virtual void OnDidEnter() {}
    /// The player is being taken to another page. Whatever still leads him on in this one ends, before its popups close.
    virtual void OnSwitchBegins() {}

protected:
    virtual void Initialize();

private:
    void OnWillEnter(const std::any& param) final;
    void OnDidEnter(const std::any&) final { OnDidEnter(); }
};

/// What every page derives from: it takes a P, which it finds in Param().
///     class PlayPage : public Page<Ref<PlayPageParam>>
///     SwitchSceneManager::SwitchPage<PlayPage>(level);
template <class P = Q7NModule::Thimbrel::Nothing> using Page = Q7NModule::Thimbrel::TypedScreen<P, CustomPageHandler>;
