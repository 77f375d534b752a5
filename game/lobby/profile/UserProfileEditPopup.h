/*
 * Declares the two classes behind the profile editor: a pooled grid cell, and the popup that fills
 * its two tables with such cells. A cell knows nothing of the popup: it gets its data and two
 * callbacks through SetInfo and reports taps through them. The popup keeps the unsaved choice in
 * one UserProfileInfo, to which both tabs write.
 */
#pragma once

#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "game/ui/Popup.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/widgets/TableView.h"

// Declared outside the namespace below, since inside it the name would mean another class.
class ButtonColorChanger;

namespace Custom::UserProfile
{

/// A picture or a frame in its grid. Its lock lies over it and takes the taps.
class UserProfileSelectItem : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(UserProfileSelectItem, Q7NModule::VQPool::Recycler, resourceImage, framedImage, checkObject, lockedObject, unlockedObject,
             OnClickIcon, OnClickLocked)

public:
    using IconCallback = std::function<void(const UserProfileResourceInfo&)>;
    using LockedCallback = std::function<void(int unlockLevel, Vector3 position)>;

    // Has to be called each time the pool lends the cell, as it replaces the data and callbacks of
    // the last use.
    void SetInfo(const UserProfileResourceInfo& info, int selectedId, IconCallback onIcon, LockedCallback onLocked);
    void SetFramed(const UserProfileInfo& look); // the picture that a frame is shown around
    void SetSelected(int selectedId) { checkObject->SetActive(selectedId == resourceInfo.Id); }
    void OnClickIcon();
    void OnClickLocked();

private:
    Weak<Image> resourceImage, framedImage;
    Weak<Node> checkObject, lockedObject, unlockedObject;

    // A copy, so a tap can pass it on without looking in the data again.
    UserProfileResourceInfo resourceInfo;
    IconCallback onClickIcon;
    LockedCallback onClickLocked;
};

/// Where the player chooses his picture and his frame. What he has not saved is dropped with it.
class UserProfileEditPopup : public Popup<>
{
    DESCRIBE(UserProfileEditPopup, BasePopupHandler, preview, userNameText, messageParent, saveButton, photoOn, photoOff, frameOn, frameOff,
             photoTableView, frameTableView, ClickPhotoTab, ClickFrameTab, OnClickSaveButton)

public:
    enum class TabType { Icon, Frame };

    void OnWillEnter() override;
    void OnDidLeave() override;

    void ClickPhotoTab();
    void ClickFrameTab();
    void OnClickSaveButton();

private:
    using TableView = Q7NModule::UI::Extensions::TableView;

    void LendCells(TableView& table, TabType tab);
    Ptr<Node> GetTabItem(TableView& table, TabType tab, int index);
    void OnChange(TableView& table, TabType tab, int id);
    void OnClickLockedIcon(int unlockLevel, Vector3 position);
    void RefreshSaveButton();
    void SetTabType(TabType tabType);
    // A reference into selected, so that OnChange can write through it.
    int& SelectedId(TabType tab) { return tab == TabType::Icon ? selected.IconId : selected.FrameId; }

    Weak<UserProfileIconView> preview;
    Weak<Text> userNameText;
    Weak<Node> messageParent, photoOn, photoOff, frameOn, frameOff;
    Weak<ButtonColorChanger> saveButton;
    Weak<TableView> photoTableView, frameTableView;

    // Begins as the stored look at each opening; only OnClickSaveButton stores it.
    UserProfileInfo selected;
};

}
