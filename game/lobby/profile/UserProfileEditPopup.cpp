/*
 * Lets the player try out a picture and a frame, and keeps the trial in selected until he saves.
 * Two tables take their cells from a pool through the handlers set in LendCells. A tap on a cell
 * comes back through its callback to OnChange, which writes selected and redraws the preview, the
 * marks and the framed pictures. Saving goes through UserProfileHelper.
 */
#include "game/lobby/profile/UserProfileEditPopup.h"

#include "engine/text/AsWritten.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "game/ui/buttons/ButtonColorChanger.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/band/Band.h"
#include "ui_framework/pools/Pool.h"

namespace Custom::UserProfile
{

using Q7NModule::VQPool::Pool;

REGISTER(UserProfileSelectItem)
REGISTER(UserProfileEditPopup)

static constexpr Vector2 ItemSize{170, 170};

// ---- a cell

void UserProfileSelectItem::SetInfo(const UserProfileResourceInfo& info, int selectedId, IconCallback onIcon, LockedCallback onLocked)
{
    // Kept first, because SetSelected compares with resourceInfo.Id, and a cell from the pool may
    // still hold its last one.
    resourceInfo = info;
    onClickIcon = std::move(onIcon);
    onClickLocked = std::move(onLocked);
    SetSelected(selectedId);
    resourceImage->SetSprite(info.Sprite);
    lockedObject->SetActive(info.IsLocked());
    unlockedObject->SetActive(!info.IsLocked());
}

void UserProfileSelectItem::SetFramed(const UserProfileInfo& look)
{
    // A look whose picture is not found is shown with ProfileNobody inside the frame.
    const UserProfileResourceInfo* picture = look.GetIconData();
    framedImage->SetSprite(picture ? picture->Sprite : "ProfileNobody");
}

void UserProfileSelectItem::OnClickIcon()
{
    if (onClickIcon) onClickIcon(resourceInfo);
}

void UserProfileSelectItem::OnClickLocked()
{
    if (onClickLocked) onClickLocked(resourceInfo.UnlockLevel, GetNode().Position());
}

// ---- the popup

/// Who has never chosen a picture has the one that everybody begins with, which is among those to choose from.
static UserProfileInfo CurrentLook()
{
    // OnWillEnter and RefreshSaveButton both go through this swap, so an untouched popup has
    // nothing to save. Saving only a new frame then stores the id of the ProfileNobody picture
    // too, in place of the default.
    UserProfileInfo look = UserProfileHelper::GetUserProfileInfo();
    for (const UserProfileResourceInfo& picture : UserProfileResourcesData::Instance()->IconSprites)
        if (look.IconId == UserProfileInfo::IconDefaultId && picture.Sprite == "ProfileNobody") look.IconId = picture.Id;
    return look;
}

void UserProfileEditPopup::OnWillEnter()
{
    userNameText->SetText(AsWritten(Q7NPlatform::Band::Band::MyUserName()));
    selected = CurrentLook();
    preview->SetIcon(selected);
    // By now selected must be set, since GetTabItem reads it for the mark and the framed picture.
    LendCells(*photoTableView, TabType::Icon);
    LendCells(*frameTableView, TabType::Frame);
    RefreshSaveButton();
    SetTabType(TabType::Icon);
}

void UserProfileEditPopup::OnDidLeave()
{
    photoTableView->ClearAllCells();
    frameTableView->ClearAllCells();
}

void UserProfileEditPopup::LendCells(TableView& table, TabType tab)
{
    const Ptr<UserProfileResourcesData> data = UserProfileResourcesData::Instance();
    table.OnGetTotalCellItemCount = [count = int((tab == TabType::Icon ? data->IconSprites : data->FrameSprites).size())] { return count; };
    table.OnGetCellItemSize = [](int) { return ItemSize; };
    table.OnGetCellItem = [this, &table, tab](int index) { return GetTabItem(table, tab, index); };
    // The cells belong to the pool, so they are handed back to it rather than destroyed by the
    // table.
    table.OnReleaseCellItem = [](Node& cell) { Pool::AbandonImmediate(cell); };
    table.RefreshAll(true);
}

Ptr<Node> UserProfileEditPopup::GetTabItem(TableView& table, TabType tab, int index)
{
    const bool isPhoto = tab == TabType::Icon;
    // Logs which piece was missing and gives the table a null cell for that index.
    const auto missing = [isPhoto](const std::string& what)
    {
        LogHelper::SendAssertLog(isPhoto ? "UserProfileEditPopup.GetPhotoTabItem" : "UserProfileEditPopup.GetFrameTabItem",
                                 what + " is null");
        return nullptr;
    };

    const Ptr<UserProfileResourcesData> data = UserProfileResourcesData::Instance();
    const UserProfileResourceInfo* info = isPhoto ? data->GetIconResource(index) : data->GetFrameResource(index);
    if (!info) return missing(isPhoto ? "icon data" : "frame data");
    const std::string itemName = isPhoto ? "UserProfilePhotoItem" : "UserProfileFrameItem";
    const Ptr<UserProfileSelectItem> item = Pool::GetItem<UserProfileSelectItem>(itemName, table.Content());
    if (!item) return missing(itemName);

    // A cell from the pool may still have the scale of its last use.
    item->GetNode().SetScale(1);
    const auto choose = [this, &table, tab](const UserProfileResourceInfo& chosen) { OnChange(table, tab, chosen.Id); };
    item->SetInfo(*info, SelectedId(tab), choose, std::bind_front(&UserProfileEditPopup::OnClickLockedIcon, this));
    item->SetFramed(selected);
    return item->GetNode();
}

void UserProfileEditPopup::OnChange(TableView& table, TabType tab, int id)
{
    // The exchange stores the new id and gives back the old one. With frame 3 chosen, a tap on 5
    // goes on; a second tap on 5 ends here, without sound or redrawing.
    if (std::exchange(SelectedId(tab), id) == id) return;
    if (tab == TabType::Frame) SimpleSound::Play("button_click");
    preview->SetIcon(selected);
    // This reaches the cells that exist now. Those made later get the mark from SelectedId in
    // GetTabItem.
    for (UserProfileSelectItem* item : table.Content().GetAllBelow<UserProfileSelectItem>()) item->SetSelected(id);
    // Frame cells show the chosen picture inside them, so they must follow a change made on the
    // photo tab too.
    for (UserProfileSelectItem* frame : frameTableView->Content().GetAllBelow<UserProfileSelectItem>(true)) frame->SetFramed(selected);
    RefreshSaveButton();
}

void UserProfileEditPopup::OnClickLockedIcon(int unlockLevel, Vector3 position)
{
    Node& toast = ToastMessageAnim::Show(Localized("Unlock at level {0}", unlockLevel), 35, messageParent,
                                         ToastMessageAnim::TextColor::Purple, DescribedName, 1)
                      ->GetRootTransform();
    // Placed on the cell first, then shifted in local units: for cells of 170 by 170 that is 85 in
    // x and 42.5 in y.
    toast.SetPosition(position);
    toast.SetLocalPosition(toast.LocalPosition() + Vector3(ItemSize.x / 2, ItemSize.y / 4, 0));
}

void UserProfileEditPopup::ClickPhotoTab() { SetTabType(TabType::Icon); }

void UserProfileEditPopup::ClickFrameTab() { SetTabType(TabType::Frame); }

void UserProfileEditPopup::SetTabType(TabType tabType)
{
    const bool isPhoto = tabType == TabType::Icon;
    photoOn->SetActive(isPhoto);
    photoOff->SetActive(!isPhoto);
    frameOn->SetActive(!isPhoto);
    frameOff->SetActive(isPhoto);
    photoTableView->GetNode().SetActive(isPhoto);
    frameTableView->GetNode().SetActive(!isPhoto);
    // A toast about a locked cell would otherwise stay on over the other tab. It is found by the
    // name it was shown under.
    ToastMessageAnim::Hide(DescribedName);
}

// Compared with the stored look, so going back to the stored choice disables the button again.
void UserProfileEditPopup::RefreshSaveButton() { saveButton->SetEnabled(selected != CurrentLook()); }

void UserProfileEditPopup::OnClickSaveButton()
{
    UserProfileHelper::SetUserProfile(selected.IconId, selected.FrameId);
    // The stored look now equals selected, so this turns the button off until the next change.
    RefreshSaveButton();
    ToastMessageAnim::ShowOnPopup(Localized("Saved!"), messageParent, ToastMessageAnim::TextColor::Purple, 1);
}

}
