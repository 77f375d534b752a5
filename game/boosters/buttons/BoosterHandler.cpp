/*
 * Holds what the booster buttons share: the link to the wallet, the level they are set up for, and
 * the order in which they redraw. InitBooster must come first, because UpdateBooster does nothing
 * without boosterInfo. After that, a wallet change to the button's own item refreshes its count
 * and badges, while subclasses decide how status, selection and taps work.
 */
#include "game/boosters/buttons/BoosterHandler.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/BoosterPurchasePopup.h"
#include "game/Prelude.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/tutorial/ILesson.h"
#include "platform/store/Wallet.h"

using namespace Custom;
using Q7NPlatform::Store::InventoryItem, Q7NPlatform::Store::Wallet;

REGISTER(BoosterHandler)

void BoosterHandler::OnEnabled() { Wallet::itemChangedCallback.Add(*this, &BoosterHandler::OnItemChanged); }
void BoosterHandler::OnDisabled() { Wallet::itemChangedCallback.Remove(*this); }

void BoosterHandler::InitBooster(int level)
{
    levelIndex = level;
    buttonRef = GetNode().Get<Button>();
    buttonImage = GetNode().Get<Image>();
    boosterInfo = BoosterHelper::GetBoosterInfo(boosterType);
    if (!boosterInfo) return;
    // A later button of the same kind replaces this one here, so the one set up last is the one
    // that is found through the booster's info.
    boosterInfo->boosterHandler = this;
    unlockLevelIndexText->SetText(fmt::format("{} {}", Localized("Level"), boosterInfo->GetMinLevelIndex()));
    UpdateBooster();
}

void BoosterHandler::UpdateBooster()
{
    // Status goes before selection because PlayBoosterHandler draws its frame from infinityRoot,
    // which the status step has just switched.
    if (!boosterInfo) return;
    UpdateBoosterStatus();
    UpdateBoosterSelection();
    UpdateBoosterInteractability();
}

void BoosterHandler::UpdateBoosterInteractability()
{
    if (buttonRef) buttonRef->SetInteractable(IsBoosterInteractable());
}

// During a lesson, the running lesson decides for each booster type whether it can be tapped.
bool BoosterHandler::IsBoosterInteractable() const { return !ILesson::IsShowing() || ILesson::Running()->CanClickBooster(boosterType); }

void BoosterHandler::OnItemChanged(const InventoryItem& item, int)
{
    if (boosterInfo && item.id == boosterInfo->inventoryItemId) UpdateBoosterStatus();
}

const InventoryItem* BoosterHandler::BoosterItem() const
{
    return boosterInfo && Wallet::IsValid() ? Wallet::Get(boosterInfo->inventoryItemId) : nullptr;
}

bool BoosterHandler::IsUnlocked() const { return BoosterHelper::IsBoosterUnlocked(boosterType, levelIndex); }
bool BoosterHandler::IsUsable() const { return BoosterHelper::IsBoosterUsable(boosterType, levelIndex); }

void BoosterHandler::ShowOnlyBadge(Ptr<Node> badge)
{
    for (const Weak<Node>& one : {availableRoot, unavailableRoot, infinityRoot, LockedRoot}) one->SetActive(one.IfAlive() == badge.Get());
}

void BoosterHandler::ActivateBadges(bool activate)
{
    availableRoot->SetActive(activate);
    unavailableRoot->SetActive(activate);
}

void BoosterHandler::ShowUnlockInfo() { MessageBubble::MessageBubbleHelper::ShowAsyncWithoutSetting(*unlockInfo).Start(); }

void BoosterHandler::OfferPurchase()
{
    // The button is held weakly because it may be gone when the popup closes. Select comes before
    // UpdateBooster so that the redraw already shows the new choice.
    PopupUtility::Show<BoosterPurchasePopup>({boosterType, false}, [button = Weak<BoosterHandler>(this)](bool didBuy)
    {
        if (!didBuy || !button) return;
        button->Select();
        button->UpdateBooster();
    });
}
