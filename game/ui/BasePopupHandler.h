#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/input/Pointers.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "ui_framework/popups/PopupHandler.h"
#include "ui_framework/TypedScreen.h"

/// What the game's popups (Popup.h) share: sounds, a dark sheet behind, the order above other popups, the back key, and when each was
/// last shown.
class BasePopupHandler : public Q7NModule::Thimbrel::PopupHandler, public Q7NModule::Thimbrel::ITypedScreen, public IPointerClick
{
    DESCRIBE(BasePopupHandler, Q7NModule::Thimbrel::PopupHandler, canvas, OnClickClose)

public:
    static constexpr int CanvasAndSortingGroupDifference = 10;

    static std::string GetShowCheckKey(std::string_view popupName) { return fmt::format("DID_SHOW_{}_KEY", popupName); }
    static std::string GetLifetimeShowCheckKey(std::string_view popupName) { return fmt::format("HAVE_EVER_SEEN_{}_KEY", popupName); }
    static bool DidShowToday(std::string_view popupName);
    static bool DidShowThisWeek(std::string_view popupName);
    static bool HaveEverSeen(std::string_view popupName);
    static void SetHaveEverSeen(std::string_view popupName, bool value);
    static void DeleteShowPopupHistory(std::string_view popupName); // only for testers

    // A popup's own steps, with OnWillLeave and OnDidLeave. What all share is done before each, so none needs to call this class's.
    // After a failure in one of these two, the back key and a tap outside close the popup, whatever it says below.
    virtual void OnWillEnter() {}
    virtual void OnDidEnter() {}

    virtual bool UseBlocker() const { return true; }
    virtual bool UseCommonSound() const { return true; } // as it comes and goes
    virtual bool CountsAsSeen() const { return true; } // for DidShowToday and HaveEverSeen
    virtual bool HandleClickOutside() const { return handleClickOutside; }
    virtual void SetHandleClickOutside(bool value) { handleClickOutside = value; }
    virtual bool AutoSetSortingOrder() const { return true; }
    virtual bool CanEscape() const; // it is on top, and no lock holds the screen
    virtual void Initialize();
    virtual void OnClickOutside();
    virtual void HandleEscapeKey();
    virtual void OnClickClose();
    void OnPointerClick(PointerEvent&) override {}

    Ptr<Engine::Canvas> Canvas(); // null, and reported, when it has none
    void SetSortingOrder(int) override {} // it counts its own
    void Hide() override;

protected:
    /// The id of tweens that end with the popup.
    std::string CommonTweenKey() const { return fmt::format("{}_CommonTween", Id()); }
    Task<> CloseWith(std::any result);

    void SetCanvas();
    void SetSortingGroup();
    void SetBlocker();
    void Release(); // its order and its dark sheet; a second call does nothing

    void OnEnabled() override {} // its canvases keep their cameras
    void OnDestroyed() override { Release(); }

private:
    void OnWillEnter(const std::any& param) final;
    void OnDidEnter(const std::any& param) final;
    void BeginLeaving() final;
    void EndLeaving() final;
    void OnEscape() final;
    void OnPressedOutside();

    Weak<Engine::Canvas> canvas;
    bool handleClickOutside = false, holdsOrder = false, hasFailed = false;
};
