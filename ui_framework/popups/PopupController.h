#pragma once

#include "engine/scene/Template.h"
#include "ui_framework/popups/PopupHandler.h"

#include <deque>
#include <map>

namespace Q7NModule::Thimbrel
{

/// One animation for all popups that have none of their own.
class IGlobalPopupAnimation : public Engine::Object, public IPopupAnimation
{
public:
    virtual bool CanAnimateIn(const std::string& popupName) const = 0;
    virtual bool CanAnimateOut(const std::string& popupName) const = 0;
};

/// A popup that is open or waits for its turn.
class PopupItem final : public Engine::Object
{
public:
    using CloseCallback = std::function<void(const std::any& result)>;

    PopupItem(std::string popupName, std::any param, CloseCallback closeCallback = {});

    const std::string PopupName; // under which it was asked for
    const std::any param;
    Engine::Weak<PopupHandler> popup; // none while it is queued

    /// Ends when the popup is closed; nothing will come when it is gone without a close.
    const Engine::Task<std::any>& WhenClosed() const { return whenClosed; }
    void SetResult(std::any result); // only the first one counts

private:
    CloseCallback closeCallback;
    Engine::Completion<std::any> closed{*this};
    Engine::Task<std::any> whenClosed;
};

/// Opens, stacks, queues and closes popups; where they come from is for those who derive. Whatever fails in the middle of it: the locks
/// are let go, the popup leaves the stack and the screen, and the caller gets the failure.
class BasePopupController : public Engine::Object
{
public:
    Engine::Ptr<PopupHandler> CurrentPopup() const;
    std::vector<PopupHandler*> GetOpenedPopups() const;
    int ActivePopupCount() const { return int(openedPopupStack.size()); }
    bool IsChanging() const { return isChanging; } // while a popup opens or closes with its animation
    /// One on its way counts too, or the player could leave just before it opens.
    bool IsNoPopup() const { return !CurrentPopup() && comingPopups.empty() && !isChanging; }
    const Engine::Ref<IGlobalPopupAnimation>& GlobalAnimation() const { return globalAnimation; }
    void SetGlobalAnimation(Engine::Ref<IGlobalPopupAnimation> value) { globalAnimation = std::move(value); }

    virtual Engine::Task<std::any> ShowPopup(std::string popupName, std::any param, bool isImmediately = false);
    virtual Engine::Task<std::any> QueuePopup(std::string popupName, std::any param, PopupItem::CloseCallback closeCallback);
    virtual Engine::Task<> Close(std::any param);
    virtual Engine::Task<> CloseByName(std::string popupName, std::any param);
    void ClosePopup(const PopupHandler& popup, std::any param);
    virtual void CloseImmediate(std::any param);
    virtual void CloseAllImmediate(std::any param); // also while one opens or closes
    virtual void ClearAll(); // and forgets the loaded popups
    virtual void LockPopup() { isLocked = true; }
    virtual void UnlockPopup() { isLocked = false; }

    virtual void Initialize() {} // when it is installed

protected:
    virtual Engine::Task<Engine::Ref<PopupHandler>> LoadOrCreatePopupAsync(std::string popupName) = 0;
    virtual void UnloadOrDestroyPopup(PopupHandler& popup) = 0;
    virtual void ForgetLoadedPopups() {}

    bool IsOpened(std::string_view popupName) const;

private:
    using Item = Engine::Ref<PopupItem>;

    Engine::Task<Engine::Ref<PopupHandler>> Load(std::string popupName);
    Engine::Task<bool> Open(Item item, Engine::Ref<PopupHandler> popup, bool isImmediately);
    Engine::Task<> Close(Item item, std::any param, bool isImmediately);
    Engine::Task<> Leave(Engine::Ref<PopupHandler> popup, bool isImmediately);
    Engine::Task<> Animate(Engine::Ref<PopupHandler> popup, bool isOpening);
    Engine::Task<> QueueInternal();
    bool IsOnStack(const PopupItem& item) const;
    void TakeOff(PopupItem& item);
    void PutAway(PopupItem& item, std::any result);

    std::vector<Item> openedPopupStack; // the last is on top
    std::set<std::string> comingPopups; // asked for, and not on the stack yet
    std::deque<Item> popupTaskQueue;
    Engine::Ref<IGlobalPopupAnimation> globalAnimation;
    bool isLocked = false, isChanging = false, isPopupLoading = false, isQueueChecking = false;
};

/// Makes a popup from the template of its name for each show. The game's controller.
class PopupInstantiateController : public BasePopupController
{
public:
    Engine::Ptr<Engine::Node> PopupParent() const { return popupParent; }
    void Initialize() override;

protected:
    Engine::Task<Engine::Ref<PopupHandler>> LoadOrCreatePopupAsync(std::string popupName) override;
    void UnloadOrDestroyPopup(PopupHandler& popup) override;
    void ForgetLoadedPopups() override { loadedPopups.clear(); }

private:
    Engine::Weak<Engine::Node> popupParent;
    std::map<std::string, Engine::Ref<Engine::Template>> loadedPopups;
};

/// Shows and hides the popups that a scene holds under a PopupParent.
class PopupCacheController : public BasePopupController
{
public:
    void CachePopup(const std::string& popupName, PopupHandler& popup);
    void RemoveFromCache(const std::string& popupName);

protected:
    Engine::Task<Engine::Ref<PopupHandler>> LoadOrCreatePopupAsync(std::string popupName) override;
    void UnloadOrDestroyPopup(PopupHandler& popup) override {}
    void ForgetLoadedPopups() override { loadedPopups.clear(); }

private:
    std::map<std::string, Engine::Weak<PopupHandler>> loadedPopups;
};

/// Takes popups from the pool and gives them back.
class PopupPoolController : public BasePopupController
{
protected:
    Engine::Task<Engine::Ref<PopupHandler>> LoadOrCreatePopupAsync(std::string popupName) override;
    void UnloadOrDestroyPopup(PopupHandler& popup) override;
};

/// On the node that holds a scene's popups: hides them and registers them with a PopupCacheController.
class PopupParent : public Engine::Component
{
    DESCRIBE(PopupParent, Component)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> popups;
};

}
