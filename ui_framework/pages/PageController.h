#pragma once

#include "engine/scene/Template.h"
#include "ui_framework/pages/PageHandler.h"

#include <map>

namespace Q7NModule::Thimbrel
{

/// Covers a change of pages.
class IPageTransition : public Engine::Object
{
public:
    virtual Engine::Task<> TransitionIn(Engine::Ptr<PageHandler> page) = 0;
    virtual Engine::Task<> TransitionOut(Engine::Ptr<PageHandler> outPage) = 0;
};

/// Changes pages; where they come from is for those who derive. However a change ends, touches and the back key work again. A page
/// that fails while it is entered stays on the screen, for the player has nothing else there.
class BasePageController : public Engine::Object
{
public:
    Engine::Ptr<PageHandler> CurrentPage() const { return currentPage; }
    bool IsChanging() const { return isChanging; }
    const Engine::Ref<IPageTransition>& Transition() const { return transition; }
    void SetTransition(Engine::Ref<IPageTransition> value) { transition = std::move(value); }

    virtual void Change(std::string name, std::any param);
    virtual void ChangeImmediate(std::string name, std::any param);
    virtual Engine::Task<> ChangeAsync(std::string name, std::any param);
    virtual void Refresh(std::any param);
    /// Also while a change runs, which then ends.
    virtual void Clear();

protected:
    virtual Engine::Ptr<PageHandler> LoadPage(const std::string& pageName) = 0;
    virtual void UnloadPage(PageHandler& page) = 0;
    virtual bool CanLoad(const std::string& pageName) { return true; } // asked before the current page is left
    virtual void TakeOffBackKey(PageHandler& page);

    /// Calls the four steps of the current page again, of which nobody else hears.
    Engine::Task<> RefreshInPlace(std::any param);

    // The steps of the current page, with what the rest of the program hears of them.
    virtual void InvokeOnWillEnter(PageHandler& page, const std::any& param);
    virtual void InvokeOnDidEnter(PageHandler& page, const std::any& param);
    virtual void InvokeOnWillLeave(PageHandler& page);
    virtual void InvokeOnDidLeave(PageHandler& page);

private:
    class Running;
    Engine::Task<> ChangeInternal(std::string name, std::any param, bool enableTransition);
    Engine::Task<> Enter(Engine::Ref<PageHandler> page, std::any param, bool enableTransition);
    void Unload(PageHandler& page);

    Engine::Weak<PageHandler> currentPage;
    Engine::Ref<IPageTransition> transition;
    bool isChanging = false;
    int changeNumber = 0;
};

/// Keeps the pages that register with it.
class IPageCache
{
public:
    virtual ~IPageCache() = default;
    virtual void Add(const std::string& pageName, PageHandler& page) = 0;
    virtual void Remove(const std::string& pageName) = 0;
    virtual int GetCachedPageCount() const = 0;
    virtual void ClearCache() = 0;
};

/// Shows and hides the pages that a scene holds under a PageParent.
class PagePoolController : public BasePageController, public IPageCache
{
public:
    void Add(const std::string& pageName, PageHandler& page) override; // throws std::invalid_argument when the name is taken
    void Remove(const std::string& pageName) override;
    int GetCachedPageCount() const override { return int(pages.size()); }
    void ClearCache() override { pages.clear(); }

protected:
    Engine::Ptr<PageHandler> LoadPage(const std::string& pageName) override;
    void UnloadPage(PageHandler& page) override { page.Hide(); }

private:
    std::map<std::string, Engine::Weak<PageHandler>> pages;
};

/// Makes a page from the template of its name for each visit.
class PageInstantiateController : public BasePageController
{
protected:
    Engine::Ptr<PageHandler> LoadPage(const std::string& pageName) override;
    void UnloadPage(PageHandler& page) override { page.Destroy(); }

private:
    Engine::Ref<Engine::Template> TryGetOrLoadTemplate(const std::string& pageName);

    std::map<std::string, Engine::Ref<Engine::Template>> templateCache;
};

/// On the node that holds a scene's pages: hides them and registers them with the controller. The controller is installed before.
class PageParent : public Engine::Component
{
    DESCRIBE(PageParent, Component)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> pages;
};

}
