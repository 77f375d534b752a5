/*
 * Carries a popup from the request to its result. ShowPopup gets a handler from the derived
 * controller, puts a PopupItem on the stack, runs the enter steps and then waits for that item's
 * result. A close takes the item off the stack first, plays the leave steps, and only then hides
 * the popup and sets the result that wakes the caller. Waiting steps can interleave, so the code
 * checks the lock and the stack again after them. The queue feeds ShowPopup one item at a time,
 * and PopupManager passes calls on to the installed controller.
 */
#include "ui_framework/popups/PopupController.h"

#include "engine/core/Clock.h"
#include "engine/core/Underway.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/popups/PopupManager.h"
#include "ui_framework/SceneEvents.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;
using Core::EscapeButtonHandler;
using Core::ScreenMultiLock;
using Q7NPlatform::Diagnostics::Debugger;
using SceneBase::PopupEvent;

namespace
{

/// Keeps the name of a popup that is on its way to the stack, so that a second show of it is refused as if it were open.
class Coming
{
public:
    // The name must not be in the set yet: insert would return the other owner's entry, and this
    // object would erase it. Other names may come and go, since a set keeps its iterators valid.
    Coming(std::set<std::string>& names, const std::string& name) : names(names), entry(names.insert(name).first) {}
    Coming(const Coming&) = delete;
    Coming& operator=(const Coming&) = delete;
    ~Coming() { Arrive(); }

    void Arrive()
    {
        // The exchange leaves the end iterator behind, so the destructor does nothing after an
        // early Arrive.
        if (entry != names.end()) names.erase(std::exchange(entry, names.end()));
    }

private:
    std::set<std::string>& names;
    std::set<std::string>::iterator entry;
};

}

// The wait is taken from closed here, which works because closed is declared before whenClosed and
// so exists already.
PopupItem::PopupItem(std::string popupName, std::any param, CloseCallback closeCallback)
    : PopupName(std::move(popupName)), param(std::move(param)), closeCallback(std::move(closeCallback)), whenClosed(closed.Wait())
{}

void PopupItem::SetResult(std::any result)
{
    // The callback is taken out before it is called, so a second SetResult, even from inside it,
    // does not run it again.
    if (closeCallback) Guard([&] { std::exchange(closeCallback, {})(result); });
    closed.Set(std::move(result));
}

// ---- what is open

Ptr<PopupHandler> BasePopupController::CurrentPopup() const
{
    // Null also when the top item's popup has gone by itself, even if others are open below it.
    return openedPopupStack.empty() ? nullptr : openedPopupStack.back()->popup.IfAlive();
}

std::vector<PopupHandler*> BasePopupController::GetOpenedPopups() const
{
    std::vector<PopupHandler*> popups;
    for (const Item& item : openedPopupStack)
        if (item->popup) popups.push_back(item->popup.IfAlive());
    return popups;
}

bool BasePopupController::IsOpened(std::string_view popupName) const
{
    return std::ranges::any_of(openedPopupStack, [&](const Item& item) { return item->PopupName == popupName; });
}

bool BasePopupController::IsOnStack(const PopupItem& item) const
{
    return std::ranges::any_of(openedPopupStack, [&](const Item& one) { return one.Get() == &item; });
}

// ---- open

Task<std::any> BasePopupController::ShowPopup(std::string popupName, std::any param, bool isImmediately)
{
    // A refused show ends at once with an empty result; it does not wait for the popup that is
    // already there.
    if (IsOpened(popupName) || comingPopups.contains(popupName)) co_return std::any();
    Coming coming(comingPopups, popupName);
    if (isPopupLoading) co_await Frame.Until([this] { return !isPopupLoading; });
    if (isLocked) co_return std::any();
    const Ref<PopupHandler> popup = co_await Load(popupName).OrThrow();
    if (!popup) co_return std::any();
    // The lock may have come during the load. No item holds the popup yet, so it has to be given
    // back here.
    if (isLocked)
    {
        UnloadOrDestroyPopup(*popup);
        co_return std::any();
    }

    const Item item = New<PopupItem>(popupName, std::move(param));
    item->popup = popup;
    try
    {
        {
            // The braces end the lock before Open. Without them it would last until the popup is
            // closed, as the wait for the result is in the same try block.
            const ScreenMultiLock lock;
            co_await Frame.Until([this] { return !isChanging; });
        }
        // Open puts the item on the stack next, so IsOpened takes over the refusal of this name.
        // Kept longer, the name would count as coming for as long as the popup is open.
        coming.Arrive();
        if (!co_await Open(item, popup, isImmediately).OrThrow()) co_return std::any();
        // The second task ends the wait when the popup goes away without a close, since nothing
        // would then set the item's result.
        co_return co_await OrCancelled(item->WhenClosed(), popup->WhileInUse()).OrThrow();
    }
    catch (...)
    {
        // A close may already have taken the item off. PutAway can still follow, because it finds
        // no popup in the item then and a second result does not count.
        if (IsOnStack(*item)) TakeOff(*item);
        PutAway(*item, {});
        throw;
    }
}

Task<Ref<PopupHandler>> BasePopupController::Load(std::string popupName)
{
    // Both last until the coroutine ends, by a result or by an exception, so a failed load does
    // not hold up the next show.
    const Underway loading(isPopupLoading);
    const ScreenMultiLock lock;
    co_return co_await LoadOrCreatePopupAsync(std::move(popupName)).OrThrow();
}

/// False when the popups were locked meanwhile: it stays open, but the caller does not wait for it.
Task<bool> BasePopupController::Open(Item item, Ref<PopupHandler> popup, bool isImmediately)
{
    // Read before the push, or the popup would find itself as the one below.
    const Ptr<PopupHandler> below = CurrentPopup();
    openedPopupStack.push_back(item);
    popup->Show();
    popup->SetSortingOrder(below ? below->GetSortingOrder() : PopupHandler::SortingOrderInterval);
    popup->OnWillEnter(item->param);
    PopupEvent::PublishOnWillEnter();
    if (auto* initialized = dynamic_cast<IAsyncInitializeOnEnter*>(popup.Get())) co_await initialized->OnWillEnterAsync().OrThrow();
    // True sends ShowPopup on to the item's result, which the close has set or will set.
    if (!IsOnStack(*item)) co_return true; // closed meanwhile

    DebugTools::Entered(*popup);
    // Only for an item that is still on the stack. For a closed one TakeOff has already run, and
    // nothing would remove the listener later.
    EscapeButtonHandler::Instance().PushListener(popup);
    if (!isImmediately) co_await Animate(popup, true).OrThrow();
    if (isLocked) co_return false;
    // CloseAllImmediate does not wait for animations, so the item can be gone here, and OnDidEnter
    // must not follow its leaving.
    if (!IsOnStack(*item)) co_return true;
    popup->OnDidEnter(item->param);
    PopupEvent::PublishOnDidEnter();
    co_return true;
}

Task<> BasePopupController::Animate(Ref<PopupHandler> popup, bool isOpening)
{
    // The popup's own animation comes first. The global one is asked only when there is none, and
    // separately for each way, so it may open a popup and leave its closing without animation.
    Ptr<IPopupAnimation> animation = popup->GetAnimation();
    if (!animation && globalAnimation)
    {
        const std::string name = popup->GetName();
        if (isOpening ? globalAnimation->CanAnimateIn(name) : globalAnimation->CanAnimateOut(name)) animation = globalAnimation;
    }
    if (!animation) co_return;
    // Set only when something is really animated. While it is set, the single closes do nothing
    // and other shows wait before they open.
    const Underway changing(isChanging);
    const ScreenMultiLock lock;
    co_await (isOpening ? animation->AnimationIn() : animation->AnimationOut()).OrThrow();
}

// ---- close

Task<> BasePopupController::Close(std::any param)
{
    // A close during an animation is dropped, not postponed: the task has already ended and param
    // goes nowhere.
    if (isChanging || openedPopupStack.empty()) return Task<>::Done();
    return Close(openedPopupStack.back(), std::move(param), false);
}

Task<> BasePopupController::CloseByName(std::string popupName, std::any param)
{
    const auto found = std::ranges::find(openedPopupStack, popupName, [](const Item& item) { return item->PopupName; });
    if (isChanging || found == openedPopupStack.end()) return Task<>::Done();
    return Close(*found, std::move(param), false);
}

void BasePopupController::ClosePopup(const PopupHandler& popup, std::any param)
{
    const auto found = std::ranges::find(openedPopupStack, &popup, [](const Item& item) { return item->popup.IfAlive(); });
    // A popup that is gone compares as null and so never matches. The close is started without a
    // wait, so the caller does not learn when it ends.
    if (!isChanging && found != openedPopupStack.end()) Close(*found, std::move(param), false).Start();
}

void BasePopupController::CloseImmediate(std::any param)
{
    if (!isChanging && !openedPopupStack.empty()) Close(openedPopupStack.back(), std::move(param), true).Start();
}

void BasePopupController::CloseAllImmediate(std::any param)
{
    const std::vector<Item> opened = openedPopupStack; // what opens in answer to these closes stays
    // From the top down, over the copy, because each close changes the stack. A callback of one
    // close may have closed another item, hence the check.
    for (const Item& item : std::views::reverse(opened))
        if (IsOnStack(*item)) Close(item, param, true).Start();
}

void BasePopupController::ClearAll()
{
    CloseAllImmediate({});
    ForgetLoadedPopups();
}

Task<> BasePopupController::Close(Item item, std::any param, bool isImmediately)
{
    const Ref<PopupHandler> popup(item->popup.IfAlive());
    // Off the stack before anything waits: a second close no longer finds the item, and its name
    // can be shown again during the closing animation.
    TakeOff(*item);
    std::exception_ptr failure;
    try
    {
        if (popup) co_await Leave(popup, isImmediately).OrThrow();
    }
    catch (...)
    {
        failure = std::current_exception();
    }
    // Runs after a failed leave too, so the one who showed the popup still gets param, while the
    // one who closed it gets the failure.
    PutAway(*item, std::move(param));
    if (failure) std::rethrow_exception(failure);
}

Task<> BasePopupController::Leave(Ref<PopupHandler> popup, bool isImmediately)
{
    popup->BeginLeaving();
    PopupEvent::PublishOnWillLeave();
    if (!isImmediately) co_await Animate(popup, false).OrThrow();
    popup->EndLeaving();
    PopupEvent::PublishOnDidLeave();
}

/// It no longer counts as open.
void BasePopupController::TakeOff(PopupItem& item)
{
    std::erase_if(openedPopupStack, [&](const Item& one) { return one.Get() == &item; });
    // Without a living popup there is nothing left to unregister, but the item has to leave the
    // stack all the same.
    if (!item.popup) return;
    DebugTools::Left(*item.popup);
    EscapeButtonHandler::Instance().RemoveListener(*item.popup);
}

/// It is no longer seen, and its caller gets the result.
void BasePopupController::PutAway(PopupItem& item, std::any result)
{
    const Ref<PopupHandler> popup(item.popup.IfAlive());
    // Cleared first, so a second PutAway for the same item neither hides nor unloads the popup
    // again.
    item.popup = nullptr;
    if (popup)
        Guard([&]
        {
            popup->ResetSortingOrder();
            popup->Hide();
        });
    // The close callback runs while the popup is hidden but not yet given back. It may destroy the
    // popup, so the next line asks again whether it is still in use.
    item.SetResult(std::move(result));
    if (popup && !popup->WhileInUse().IsCancelled()) Guard([&] { UnloadOrDestroyPopup(*popup); }); // else it has gone by itself
}

// ---- the queue

Task<std::any> BasePopupController::QueuePopup(std::string popupName, std::any param, PopupItem::CloseCallback closeCallback)
{
    // Holds popupName by reference, so it must not be called after the name is moved into the item
    // below.
    const auto isQueued = [&](const Item& item) { return item->PopupName == popupName; };
    if (IsOpened(popupName) || std::ranges::any_of(popupTaskQueue, isQueued)) co_return std::any();
    const Item item = New<PopupItem>(std::move(popupName), std::move(param), std::move(closeCallback));
    popupTaskQueue.push_back(item);
    QueueInternal().Start();
    // This item never gets on the stack. ShowPopup makes a second one for the open popup, and
    // QueueInternal passes its result on to this one.
    co_return co_await item->WhenClosed().OrThrow();
}

Task<> BasePopupController::QueueInternal()
{
    // One runner is enough: it looks at the queue again after each popup and so finds items added
    // meanwhile.
    if (isQueueChecking) co_return;
    const Underway checking(isQueueChecking);
    // A lock ends the wait as well. The loop is then skipped and the items stay queued until the
    // next QueuePopup starts a runner.
    co_await Frame.Until([this] { return isLocked || IsNoPopup(); });
    while (!isLocked && !popupTaskQueue.empty())
    {
        const Item item = popupTaskQueue.front();
        popupTaskQueue.pop_front();
        // ShowPopup normally ends only when its popup is closed, which is what keeps the queued
        // popups one after another.
        item->SetResult(co_await ShowPopup(item->PopupName, item->param));
    }
}

// ---- where popups come from

void PopupInstantiateController::Initialize()
{
    if (popupParent) return;
    const Ref<Node> parent = Node::Create("Popup Parent");
    Scenes::Keep(*parent);
    popupParent = parent;
}

Task<Ref<PopupHandler>> PopupInstantiateController::LoadOrCreatePopupAsync(std::string popupName)
{
    Ref<PopupHandler> popup;
    try
    {
        // An unknown name gets an empty entry, which counts as not loaded, so the next show looks
        // for the template again.
        Ref<Template>& known = loadedPopups[popupName];
        if (!known)
        {
            const Ref<Template> loaded = Template::Named(popupName);
            // A template without a PopupHandler is not remembered. The result is then null, and
            // ShowPopup ends with an empty result.
            if (loaded && loaded->Prototype().Get<PopupHandler>()) known = loaded;
        }
        if (known)
        {
            const Ref<Node> copy = known->Make(popupParent);
            copy->SetName(popupName);
            // It stays inactive until Open calls Show, as ShowPopup may still have to wait for
            // another popup's animation.
            copy->SetActive(false);
            popup = Ref<PopupHandler>(copy->Get<PopupHandler>());
        }
    }
    catch (...)
    {
        Debugger::Assert(false, fmt::format("팝업 로드에 실패했습니다. {}, {}", popupName, Describe(std::current_exception())));
    }
    return Task<Ref<PopupHandler>>::Done(popup);
}

// Only the copy goes. The template stays in loadedPopups for the next show, until ClearAll.
void PopupInstantiateController::UnloadOrDestroyPopup(PopupHandler& popup) { popup.GetNode().Destroy(); }

void PopupCacheController::CachePopup(const std::string& popupName, PopupHandler& popup)
{
    Debugger::Assert(!loadedPopups.contains(popupName), "PopupPoolController.CachePopup :: Already loaded " + popupName);
    loadedPopups[popupName] = &popup;
}

void PopupCacheController::RemoveFromCache(const std::string& popupName)
{
    Debugger::Assert(loadedPopups.contains(popupName), "PopupPoolController.RemoveFromCache :: Popup not loaded: " + popupName);
    loadedPopups.erase(popupName);
}

Task<Ref<PopupHandler>> PopupCacheController::LoadOrCreatePopupAsync(std::string popupName)
{
    const auto found = loadedPopups.find(popupName);
    // Nothing is loaded here: a name that was not registered, or whose popup has gone with its
    // scene, gives null.
    return Task<Ref<PopupHandler>>::Done(Ref<PopupHandler>(found == loadedPopups.end() ? nullptr : found->second.IfAlive()));
}

Task<Ref<PopupHandler>> PopupPoolController::LoadOrCreatePopupAsync(std::string popupName)
{
    const Ptr<PopupHandler> popup = VQPool::Pool::GetItem<PopupHandler>(popupName);
    return Task<Ref<PopupHandler>>::Done(Ref<PopupHandler>(popup));
}

void PopupPoolController::UnloadOrDestroyPopup(PopupHandler& popup) { VQPool::Pool::AbandonImmediate(popup.GetNode()); }

// ---- popups of a scene

REGISTER(PopupParent)

void PopupParent::OnCreated()
{
    for (PopupHandler* popup : GetNode().GetAllBelow<PopupHandler>(true))
    {
        popup->Hide();
        // Names are kept, not pointers, because the popups may be gone before OnDestroyed needs to
        // unregister them.
        popups.push_back(popup->GetNode().Name());
        // The controller has to be installed before this node is created. With another kind of
        // controller the popups are just hidden.
        if (auto* cache = dynamic_cast<PopupCacheController*>(PopupManager::Controller().Get())) cache->CachePopup(popups.back(), *popup);
    }
}

void PopupParent::OnDestroyed()
{
    for (const std::string& popup : popups)
        if (auto* cache = dynamic_cast<PopupCacheController*>(PopupManager::Controller().Get())) cache->RemoveFromCache(popup);
}

// ---- the manager

void PopupManager::SetPopupController(Ref<BasePopupController> value)
{
    Debugger::Assert(bool(value), "PopupManager.SetPopupController :: controller is null!!");
    controller = std::move(value);
    // Initialize runs when the controller is already the installed one, and again if the same one
    // is set twice.
    if (controller) controller->Initialize();
}

// Takes its arguments by value, because it goes on running after Show has returned. A refused show
// calls the callback too, with an empty result.
static Task<> ShowAndTell(std::string popupName, std::any param, PopupManager::CloseCallback closeCallback)
{
    const std::any result = co_await PopupManager::ShowAsync(std::move(popupName), std::move(param));
    if (closeCallback) closeCallback(result);
}

void PopupManager::Show(std::string popupName, std::any param, CloseCallback closeCallback)
{
    ShowAndTell(std::move(popupName), std::move(param), std::move(closeCallback)).Start();
}

Task<std::any> PopupManager::ShowAsync(std::string popupName, std::any param)
{
    return Now().ShowPopup(std::move(popupName), std::move(param));
}
Task<std::any> PopupManager::ShowImmediatelyAsync(std::string popupName, std::any param)
{
    return Now().ShowPopup(std::move(popupName), std::move(param), true);
}

void PopupManager::Queue(std::string popupName, std::any param, CloseCallback closeCallback)
{
    // The callback travels in the queued item, so unlike in Show it is not called when the queue
    // refuses the name.
    QueueAsync(std::move(popupName), std::move(param), std::move(closeCallback)).Start();
}

Task<std::any> PopupManager::QueueAsync(std::string popupName, std::any param, CloseCallback closeCallback)
{
    return Now().QueuePopup(std::move(popupName), std::move(param), std::move(closeCallback));
}

Task<> PopupManager::CloseAllAsync(std::any param)
{
    // The count is taken once: with three open there are three closes, even if one of them opens
    // another popup or does nothing because of an animation.
    for (int count = ActivePopupCount(); count > 0; --count) co_await Close(param).OrThrow();
}

}
