#pragma once

#include "engine/drawing/Lift.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/ui/Popup.h"

namespace WhatsNew
{

/// Whether the notes of the running version were read.
struct WhatsNewHelper
{
    static bool HasSeenInCurrentVersion();
    static void SetHasSeenInCurrentVersion(bool value);
    static bool CanShow() { return !HasSeenInCurrentVersion(); }
    static void OnShownPopup() { SetHasSeenInCurrentVersion(true); }
    static void OnResetCheat() { SetHasSeenInCurrentVersion(false); }
};

/// One line of the notes.
struct WhatsNewPopupDesc
{
    std::string_view DescLocalizationKey;
    int Depth = 1; // 2 is indented
    bool CanShow = true;
    int NewLevelCount = 0; // for the line that has a place for it

    std::string Description() const;
};

/// The notes of this version. It is as high as they need.
class WhatsNewPopup : public Popup<>
{
    DESCRIBE(WhatsNewPopup, BasePopupHandler, popupBackgroundRectTransform, descriptionText,
             popupBackgroundHeightWhenDescriptionTextHeightIsZero, InitList, SetUpdateListText, SetPopupSize)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }

private:
    void InitList();
    void SetUpdateListText();
    void SetPopupSize();

    Weak<Node> popupBackgroundRectTransform;
    Weak<Text> descriptionText;
    float popupBackgroundHeightWhenDescriptionTextHeightIsZero = 0;
    std::vector<WhatsNewPopupDesc> descInfoList;
};

/// The letter above the event tiles.
class WhatsNewWidget : public Component, public IEventTabHeader
{
    DESCRIBE(WhatsNewWidget, Component, letterImage, alertBadgeImage, maskingValue, OnClick)

public:
    float Height() const override { return GetNode().Size().y; }
    void SetAlert() override { alertBadgeImage->SetActive(WhatsNewHelper::CanShow()); }
    /// The letter looks over the upper edge of the list, until it is scrolled under it.
    void OnScroll(float contentPosY) override;
    void OnClick();
    void ShowPopup();

protected:
    void OnStarted() override { OnScroll(GetNode().Parent()->AnchoredPosition().y); }

private:
    Weak<Node> letterImage; // with its badge
    Weak<Node> alertBadgeImage;
    float maskingValue = 0;
    Lift unclipped;
};

}
