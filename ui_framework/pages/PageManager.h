#pragma once

#include "ui_framework/pages/PageController.h"

namespace Q7NModule::Thimbrel
{

/// Changes pages by their classes, which says what parameter they take, or by a name that comes from data or a link:
///     PageManager::Change<PlayPage>(level);
class PageManager
{
public:
    static BasePageController& Controller() { return *controller; }
    static void SetController(Engine::Ref<BasePageController> value) { controller = std::move(value); }

    static Engine::Ptr<PageHandler> CurrentPage() { return controller->CurrentPage(); }
    static bool IsChanging() { return controller->IsChanging(); }
    static Engine::Ref<IPageTransition> Transition() { return controller->Transition(); }
    static void SetTransition(Engine::Ref<IPageTransition> value) { controller->SetTransition(std::move(value)); }

    // While one change runs, others are dropped.
    template <class P> static void Change(typename P::ParameterType param = std::nullopt) { Change(P::DescribedName, std::move(param)); }
    template <class P> static Engine::Task<> ChangeAsync(typename P::ParameterType param = std::nullopt)
    {
        return ChangeAsync(P::DescribedName, std::move(param));
    }
    static void Change(std::string name, std::any param = {}) { controller->Change(std::move(name), std::move(param)); }
    static void ChangeImmediate(std::string name, std::any param = {}) { controller->ChangeImmediate(std::move(name), std::move(param)); }
    static Engine::Task<> ChangeAsync(std::string name, std::any param = {})
    {
        return controller->ChangeAsync(std::move(name), std::move(param));
    }
    static void Refresh(std::any param = {}); // leaves the current page and enters it again
    static void Clear() { controller->Clear(); } // leaves the current page, for none

    // For a controller that keeps the pages of a scene.
    static void Add(const std::string& pageName, PageHandler& page);
    static void Remove(const std::string& pageName);
    static int GetCachedPageCount();

private:
    [[clang::no_destroy]] static inline Engine::Ref<BasePageController> controller = Engine::New<PagePoolController>();
};

}
