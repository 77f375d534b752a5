/*
 * Builds the notes of the running version as one rich text, fits the popup to its height, and
 * keeps in a saved flag whether they were opened. The widget's alert and the event tab's badge
 * both follow that flag through CanShow. The popup sets it on entering, so the notes count as read
 * however they are closed.
 */
#include "game/lobby/notices/WhatsNew.h"

#include "engine/device/Phone.h"
#include "game/app/Director.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/SavedValue.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"

namespace WhatsNew
{

REGISTER(WhatsNewPopup, {"UnitTestable", "InitList"}, {"UnitTestable", "SetUpdateListText"}, {"UnitTestable", "SetPopupSize"})
REGISTER(WhatsNewWidget)

static const ListEntry hasLetter(TabEvent::Header, 10, [] { return "WhatsNewWidget"; });
static const ListEntry callsForAReader(Lobby::AfterSetup, Lobby::Setup::Views,
                                       [] { BadgeMediator::UpdateBadge(WhatsNewHelper::CanShow(), BadgeMediator::BadgeType::EventRoot); });

// The app version is part of the key, so having read the notes of one version does not hide those
// of the next.
static ValueAt<bool> HasSeen() { return ValueAt<bool>("WhatsNew_HasSeenInCurrentVersion_" + Phone::Get().AppVersion()); }

bool WhatsNewHelper::HasSeenInCurrentVersion() { return HasSeen()(); }
void WhatsNewHelper::SetHasSeenInCurrentVersion(bool value) { HasSeen() = value; }

std::string WhatsNewPopupDesc::Description() const
{
    if (!Assertion::Check(Depth == 1 || Depth == 2, "Depth 는 1 또는 2 만 가능합니다.")) return "";
    const std::string line = Localized(DescLocalizationKey, NewLevelCount);
    // At depth 1 the text is indented by 30px. At depth 2 the bullet takes the 30px and the text
    // 60px.
    return Depth == 1 ? fmt::format("<color=#712611>•<indent=30px>{0}</indent></color>", line)
                      : fmt::format("<color=#712611><indent=30px>•<indent=60px>{0}</indent></indent></color>", line);
}

void WhatsNewPopup::OnWillEnter()
{
    // The order matters: the text is made from the list, and the size is measured from the text.
    InitList();
    WhatsNewHelper::OnShownPopup();
    BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::EventRoot);
    SetUpdateListText();
    SetPopupSize();
}

void WhatsNewPopup::InitList()
{
    const bool isFebruary = PlayerPrefsHelper::Now().Month() == 2;
    descInfoList = {{"New levels added", 1, true, 40},
                    {"Valentine's Day bundles are now on sale! Don’t miss this big chance!", 1, isFebruary},
                    {"Happy Valentine's Day!", 1, isFebruary},
                    {"Enjoy the love-filled Zaffle world", 2, isFebruary},
                    {"Bug fixes and Performance improvements."}};
}

void WhatsNewPopup::SetUpdateListText()
{
    std::string text;
    for (const WhatsNewPopupDesc& desc : descInfoList)
        if (desc.CanShow) text += desc.Description() + "\n";
    descriptionText->SetText(text);
}

void WhatsNewPopup::SetPopupSize()
{
    Node& list = descriptionText->GetNode();
    // The height is what the text needs at its present width. A base of 300 and a text of 240 make
    // a background 540 high.
    const float width = list.Size().x, height = descriptionText->PreferredSize(width).y;
    list.SetSize({width, height});
    popupBackgroundRectTransform->SetSize(
        {popupBackgroundRectTransform->Size().x, popupBackgroundHeightWhenDescriptionTextHeightIsZero + height});
}

void WhatsNewWidget::OnScroll(float contentPosY)
{
    // With a maskingValue of 100, a position of 99 lifts the letter and 100 drops the Lift. A
    // letter that is already lifted is not lifted again.
    if (contentPosY >= maskingValue) unclipped = {};
    else if (!unclipped) unclipped = Lift(*letterImage, SortingLayer::Default, 1, false);
}

void WhatsNewWidget::OnClick() { ShowPopup(); }

void WhatsNewWidget::ShowPopup()
{
    alertBadgeImage->SetActive(false);
    PopupUtility::Show<WhatsNewPopup>();
}

}
