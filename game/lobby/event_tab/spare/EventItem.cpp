/*
 * Draws an event's entry as open, locked by level or not available now, and records when it was
 * last clicked. Redraw decides what is visible and then sets the button, and runs again when the
 * day changes. The order for sorting is cached briefly, so that a sort does not work it out for
 * every comparison.
 */
#include "game/lobby/event_tab/spare/EventItem.h"

#include "engine/core/Clock.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/RegularEventInvoker.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/ui/themes/GlobalFontMaterialData.h"

REGISTER(EventItem)

void EventItem::OnCreated()
{
    if (openButton) openButton->Clicked.Add(*this, &EventItem::OnClickOpen);
}

void EventItem::OnEnabled() { RegularEventInvoker::Worker::OnDayChanged.Add(*this, &EventItem::Redraw); }
void EventItem::OnDisabled() { RegularEventInvoker::Worker::OnDayChanged.Remove(*this); }

bool EventItem::IsAvailableLevel() const { return Custom::PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel(); }

void EventItem::Redraw()
{
    GetNode().SetActive(CanShow());
    if (!CanShow()) return;
    if (timerGo) timerGo->SetActive(IsAvailable());
    if (lockedMessage)
    {
        lockedMessage->GetNode().SetActive(!IsAvailable());
        // The level is checked first to choose the reason. With an UnlockLevel of 20 the text
        // names level 21, the one that follows 20 cleared levels.
        if (!IsAvailable())
            lockedMessage->SetText(IsAvailableLevel() ? Localized("Not Available Now")
                                                      : Localized("Unlock at level {0}", UnlockLevel() + 1));
    }
    SetButtonEnable();
}

void EventItem::SetButtonEnable()
{
    using Fonts = Data::GlobalFontMaterialData;
    // An item may do without a button, but one that has it is expected to have its image and text
    // as well.
    if (!openButton) return;
    const bool isAvailable = IsAvailable();
    openButton->SetInteractable(isAvailable);
    openButtonImage->SetSprite(GlobalDrawSpriteData::Get(isAvailable ? "btn_long_green" : "btn_long_gray"));
    openButtonText->SetStyle(Fonts::Get(isAvailable ? Fonts::Type::GreenOutLine : Fonts::Type::GrayOutLine));
}

// Only notes the time, under a key made from the class name; opening something is left to
// overrides.
void EventItem::OnClickOpen() { SetLastClickTime(PlayerPrefsHelper::Now()); }

DateTime EventItem::LastClickTime() const { return ValueAt<DateTime>(ClickTimeKey())(); }
void EventItem::SetLastClickTime(DateTime value) { ValueAt<DateTime>{ClickTimeKey()} = value; }

int EventItem::DrawOrder()
{
    if (!cachedDrawOrder) cachedDrawOrder = CalculateDrawOrder();
    return *cachedDrawOrder;
}

int EventItem::CalculateDrawOrder()
{
    // Started before the value is stored, but it waits a tenth of a second and so clears it
    // afterwards. An override that does not call this must start it itself, or its first value
    // stays.
    ClearCachedDrawOrder().Start();
    // An open item with level 20 gets -20 and a locked one with level 30 gets -10030, so open ones
    // come first, and lower levels before higher ones.
    return -UnlockLevel() - (IsAvailableLevel() ? 0 : DrawOrderPriority3rd);
}

Task<> EventItem::ClearCachedDrawOrder()
{
    co_await Frame.Delay(0.1);
    cachedDrawOrder.reset();
}
