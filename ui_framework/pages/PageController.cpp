/*
 * Takes the current page off and brings the next one on, as one coroutine that can stretch over
 * many frames. The old page is told that it leaves, is covered by the transition and unloaded;
 * only then is the new one loaded, shown, initialized, uncovered and told that it has entered.
 * Requests during a change are dropped, and a change number lets Clear cut a running change off.
 * Derived controllers decide whether pages are shown and hidden or made and destroyed, and the
 * current page listens to the back key at index 0.
 */
#include "ui_framework/pages/PageController.h"

#include "engine/core/Clock.h"
#include "foundation/logging/Debugger.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/SceneEvents.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;
using Core::EscapeButtonHandler;
using Vorteq::Diagnostics::Debugger;

REGISTER(PageHandler)
REGISTER(PageParent)

// ---- the page

void PageHandler::Destroy() { GetNode().Destroy(); }
void PageHandler::Show() { GetNode().SetActive(true); }
void PageHandler::Hide() { GetNode().SetActive(false); }
// Refresh loads the page again by this name, so a page has to be registered, or its template
// named, accordingly.
std::string PageHandler::GetName() const { return ShortName(typeid(*this)); }

// ---- the manager

void PageManager::Refresh(std::any param)
{
    Debugger::Assert(bool(CurrentPage()), "Cannot Refresh during CurrentPage is null!!");
    controller->Refresh(std::move(param));
}

void PageManager::Add(const std::string& pageName, PageHandler& page)
{
    // A controller that is no cache ignores this, so a PageParent does no harm beside one that
    // makes its pages from templates.
    if (auto* cache = dynamic_cast<IPageCache*>(controller.Get())) cache->Add(pageName, page);
}

void PageManager::Remove(const std::string& pageName)
{
    if (auto* cache = dynamic_cast<IPageCache*>(controller.Get())) cache->Remove(pageName);
}

int PageManager::GetCachedPageCount()
{
    const auto* cache = dynamic_cast<IPageCache*>(controller.Get());
    return cache ? cache->GetCachedPageCount() : 0;
}

// ---- the change

void BasePageController::Change(std::string name, std::any param)
{
    // A request during a change is dropped and not queued.
    if (!isChanging) ChangeInternal(std::move(name), std::move(param), true).Start();
}

void BasePageController::ChangeImmediate(std::string name, std::any param)
{
    if (!isChanging) ChangeInternal(std::move(name), std::move(param), false).Start();
}

Task<> BasePageController::ChangeAsync(std::string name, std::any param)
{
    return isChanging ? Task<>::Done() : ChangeInternal(std::move(name), std::move(param), true);
}

void BasePageController::Refresh(std::any param)
{
    // This is a whole change to the same name without a transition: PageInstantiateController
    // destroys the page and makes a new one.
    if (CurrentPage()) ChangeImmediate(CurrentPage()->GetName(), std::move(param));
}

void BasePageController::Clear()
{
    // Marks a running change as overtaken; it ends with Cancelled at its next check. Since
    // isChanging is reset here, another change can start before that happens.
    ++changeNumber;
    isChanging = false;
    const Ref<PageHandler> page = CurrentPage();
    if (!page) return;
    Guard([&] { InvokeOnWillLeave(*page); }); // it leaves in any case
    Guard([&] { InvokeOnDidLeave(*page); });
    Unload(*page);
}

/// While a change runs nobody touches anything. One that Clear has overtaken no longer speaks for the controller.
class BasePageController::Running
{
public:
    // If a change has number 5 and Clear makes it 6, the change sees that 5 is no longer current.
    // It then leaves isChanging alone, which may by now belong to change 7.
    explicit Running(BasePageController& controller) : controller(controller), number(++controller.changeNumber)
    {
        controller.isChanging = true;
    }
    ~Running()
    {
        if (!IsOvertaken()) controller.isChanging = false;
    }
    bool IsOvertaken() const { return controller.changeNumber != number; }
    void ThrowIfOvertaken() const
    {
        if (IsOvertaken()) throw Cancelled{};
    }

private:
    // Both locks are members, so they are released however the coroutine ends, by an exception
    // too.
    const Core::EscapeLock backKey;
    const Core::ScreenLock screen;
    BasePageController& controller;
    const int number;
};

Task<> BasePageController::ChangeInternal(std::string name, std::any param, bool enableTransition)
{
    // Asked before Running exists, so a refused name takes no lock and leaves the current page as
    // it is.
    if (!CanLoad(name)) co_return;
    const Running running(*this);
    if (const Ref<PageHandler> former = CurrentPage())
    {
        InvokeOnWillLeave(*former);
        if (enableTransition && transition) co_await transition->TransitionOut(former).OrThrow();
        // Clear may have run during the transition and already have told the page that it left and
        // unloaded it; going on would do both twice.
        running.ThrowIfOvertaken();
        InvokeOnDidLeave(*former);
        Unload(*former);
    }

    const Ref<PageHandler> page = LoadPage(name);
    if (!page) throw std::runtime_error(fmt::format("there is no page {}", name));
    // Set before the page is entered, so that Clear finds it and can unload it while Enter still
    // waits.
    currentPage = page;
    std::exception_ptr failure;
    try
    {
        co_await Enter(page, param, enableTransition).OrThrow();
    }
    catch (...)
    {
        // Kept instead of passed on, because a page that fails stays on the screen and still needs
        // its place at the back key. It is thrown again below, before OnDidEnter.
        failure = std::current_exception();
    }
    // Has to come before the Insert, or a page that Clear has unloaded would be put at the back
    // key.
    running.ThrowIfOvertaken();
    EscapeButtonHandler::Instance().Insert(0, page);
    if (failure) std::rethrow_exception(failure);
    InvokeOnDidEnter(*page, param);
}

Task<> BasePageController::RefreshInPlace(std::any param)
{
    // The wait is tied to the life of the page. The current page is read again afterwards, as the
    // change may have brought another.
    if (currentPage && isChanging) co_await Frame.Until([this] { return !isChanging; }, currentPage->WhileInUse());
    const Ref<PageHandler> page = CurrentPage();
    if (!page) co_return;
    const Running running(*this);
    page->OnWillLeave();
    page->OnDidLeave();
    page->OnWillEnter(param);
    if (auto* initialized = dynamic_cast<IAsyncInitializeOnEnter*>(page.Get())) co_await initialized->OnWillEnterAsync().OrThrow();
    running.ThrowIfOvertaken();
    page->OnDidEnter(param);
}

// The parameters are taken by value because the coroutine needs them after it has been suspended.
Task<> BasePageController::Enter(Ref<PageHandler> page, std::any param, bool enableTransition)
{
    page->Show();
    InvokeOnWillEnter(*page, param);
    // Awaited before TransitionIn, so the page is uncovered only when its own preparation is done.
    if (auto* initialized = dynamic_cast<IAsyncInitializeOnEnter*>(page.Get())) co_await initialized->OnWillEnterAsync().OrThrow();
    if (enableTransition && transition) co_await transition->TransitionIn(page).OrThrow();
}

void BasePageController::Unload(PageHandler& page)
{
    // The back key comes first, while the page still exists: UnloadPage may destroy it.
    TakeOffBackKey(page);
    currentPage = nullptr;
    UnloadPage(page);
}

void BasePageController::TakeOffBackKey(PageHandler& page)
{
    EscapeButtonHandler& backKey = EscapeButtonHandler::Instance();
    if (backKey.Count() > 0 && backKey.Listeners().front().IfAlive() == &page) backKey.Remove(0);
    else
    {
        Debugger::Assert(false, fmt::format("PageInstantiateController.Clear EscapeButtonHandler의 listener가 레퍼런스가 다릅니다. {}, {}",
                                            fmt::join(backKey.GetListenerNames(), ","), page.GetName()));
        // Searches for the page itself, so the listener at index 0 keeps its place.
        backKey.RemoveListener(page); // the one at the bottom is somebody else's
    }
}

void BasePageController::InvokeOnWillEnter(PageHandler& page, const std::any& param)
{
    page.OnWillEnter(param);
    PageEventPublisher::PublishOnWillEnter();
    DebugTools::Entered(page);
}

void BasePageController::InvokeOnDidEnter(PageHandler& page, const std::any& param)
{
    page.OnDidEnter(param);
    PageEventPublisher::PublishOnDidEnter();
}

void BasePageController::InvokeOnWillLeave(PageHandler& page)
{
    // Done before the page's own step, so it has happened even if OnWillLeave throws.
    DebugTools::Left(page);
    page.OnWillLeave();
    PageEventPublisher::PublishOnWillLeave();
}

void BasePageController::InvokeOnDidLeave(PageHandler& page)
{
    page.OnDidLeave();
    PageEventPublisher::PublishOnDidLeave();
}

// ---- where pages come from

void PagePoolController::Add(const std::string& pageName, PageHandler& page)
{
    // try_emplace leaves an existing entry untouched, so the first page keeps the name when this
    // throws.
    if (!pages.try_emplace(pageName, &page).second) throw std::invalid_argument(fmt::format("there is another page {}", pageName));
}

void PagePoolController::Remove(const std::string& pageName) { pages.erase(pageName); }

Ptr<PageHandler> PagePoolController::LoadPage(const std::string& pageName)
{
    const auto found = pages.find(pageName);
    // A page that has been destroyed gives null just as an unknown name does, and ChangeInternal
    // throws for both.
    return found == pages.end() ? nullptr : found->second.IfAlive();
}

Ref<Template> PageInstantiateController::TryGetOrLoadTemplate(const std::string& pageName)
{
    // A failed search leaves an empty entry behind. It counts as not known, so the next call
    // searches again.
    Ref<Template>& known = templateCache[pageName];
    if (known) return known;
    const Ref<Template> loaded = Template::Named(pageName);
    if (loaded && loaded->Prototype().Get<PageHandler>()) known = loaded;
    Debugger::Assert(bool(known),
                     "PageInstantiateController.TryGetOrLoadPrefab :: Cannot find " + pageName + " prefab or IPageHandler component!!");
    return known;
}

Ptr<PageHandler> PageInstantiateController::LoadPage(const std::string& pageName)
{
    const Ref<Template> found = TryGetOrLoadTemplate(pageName);
    Debugger::Assert(bool(found), "PageInstantiateController.LoadPage :: Cannot find " + pageName + " prefab or IPageHandler component!!");
    if (!found) return nullptr;
    const Ref<Node> copy = found->Make();
    copy->SetName(pageName);
    // Stays hidden until Enter calls Show, right before OnWillEnter.
    copy->SetActive(false);
    return copy->Get<PageHandler>();
}

void PageParent::OnCreated()
{
    for (PageHandler* page : GetNode().GetAllBelow<PageHandler>(true))
    {
        page->Hide();
        PageManager::Add(page->GetName(), *page);
        pages.push_back(page->GetName());
    }
}

void PageParent::OnDestroyed()
{
    // Goes by the remembered names, so the pages themselves need not exist any more.
    for (const std::string& page : pages) PageManager::Remove(page);
}

}
