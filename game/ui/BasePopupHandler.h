#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/input/Pointers.h"
#include "engine/text/Text.h"
#include "ui_framework/popups/PopupHandler.h"

/// Base of the game's popups: sounds, a dark sheet behind, the order above other popups, the back key, and when it was last shown.
/// Those who override a step call the base's first.
class BasePopupHandler : public Q7NModule::Thimbrel::PopupHandler, public Engine::IPointerClick
{
    DESCRIBE(BasePopupHandler, Q7NModule::Thimbrel::PopupHandler, OnClickClose)

public:
    static constexpr int CanvasAndSortingGroupDifference = 10;

    static std::string GetShowCheckKey(std::string_view popupName) { return fmt::format("DID_SHOW_{}_KEY", popupName); }
    static std::string GetLifetimeShowCheckKey(std::string_view popupName) { return fmt::format("HAVE_EVER_SEEN_{}_KEY", popupName); }
    static bool DidShowToday(std::string_view popupName);
    static bool DidShowThisWeek(std::string_view popupName);
    static bool HaveEverSeen(std::string_view popupName);
    static void SetHaveEverSeen(std::string_view popupName, bool value);

    void OnWillEnter(const std::any& param) override;
    void OnDidEnter(const std::any& param) override;
    void OnWillLeave() override;
    void OnDidLeave() override;
    void SetSortingOrder(int) override {} // it counts its own
    void OnPointerClick(Engine::PointerEvent&) override {}

    virtual bool UseBlocker() const { return true; }
    virtual bool HandleClickOutside() const { return handleClickOutside; }
    virtual void SetHandleClickOutside(bool value) { handleClickOutside = value; }
    virtual bool AutoSetSortingOrder() const { return true; }
    virtual bool CanEscape() const; // it is on top, and no lock holds the screen
    virtual void Initialize();
    virtual void OnClickOutside();
    virtual void HandleEscapeKey();
    virtual void OnClickClose();

protected:
    Engine::Canvas& Canvas() const;
    /// The id of tweens that end with the popup.
    std::string CommonTweenKey() const { return fmt::format("{}_CommonTween", Id()); }

private:
    void Release();
    bool handleClickOutside = false;
};
