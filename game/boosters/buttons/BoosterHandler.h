#pragma once

#include "engine/drawing/Lift.h"
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/boosters/BoosterData.h"
#include "game/ui/bubbles/MessageBubble.h"
#include "platform/store/InventoryItem.h"

/// The button of one kind of booster. It follows the wallet, and shows nothing until its holder has set it up for a level.
class BoosterHandler : public Component
{
    DESCRIBE(BoosterHandler, Component, boosterType, boosterSprite, availableRoot, countText, unavailableRoot, selectedRoot, infinityRoot,
             LockedRoot, unlockInfo, unlockLevelIndexText, OnClickBooster, ActivateBadges)

public:
    ::BoosterType BoosterType() const { return boosterType; }

    /// From now on it is the button of its kind.
    virtual void InitBooster(int levelIndex);
    void UpdateBooster();
    virtual bool IsBoosterInteractable() const;
    virtual void OnClickBooster() = 0;
    virtual void ActivateAroundParticle(bool setActive) = 0; // draws the player's eye to it
    void ActivateBadges(bool activate);
    void ShowUnlockInfo();

    /// Lifts it over a mask, and lets it down.
    void SetSortingOrder(SortingLayer layer, int sortingOrder) { lift = Lift(GetNode(), layer, sortingOrder); }
    void SetSortingOrderToDefault() { lift = {}; }
    bool IsLifted() const { return bool(lift); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { SetSortingOrderToDefault(); }

    virtual void UpdateBoosterStatus() = 0; // count and badges
    virtual void UpdateBoosterSelection() = 0;
    void UpdateBoosterInteractability();

    const Q7NPlatform::Store::InventoryItem* BoosterItem() const; // null before it is set up, and without a wallet
    bool IsUnlocked() const;
    bool IsUsable() const;
    void ShowOnlyBadge(Ptr<Node> badge);
    /// Lets the player buy a pack, and chooses the booster when he has.
    void OfferPurchase();
    virtual void Select() = 0;

    ::BoosterType boosterType = ::BoosterType::NONE;
    Weak<Image> boosterSprite;
    Weak<Node> availableRoot, unavailableRoot, selectedRoot, infinityRoot, LockedRoot;
    Weak<Text> countText, unlockLevelIndexText;
    Weak<MessageBubble::MessageBubble> unlockInfo;

    Weak<BoosterInfo> boosterInfo;
    Weak<Button> buttonRef;
    Weak<Image> buttonImage;
    int levelIndex = 0;

private:
    void OnItemChanged(const Q7NPlatform::Store::InventoryItem& item, int count);

    Lift lift;
};
