/*
 * Declares the piggy bank's popup and a tutorial popup that goes with it. The nodes, texts,
 * sprites and positions the popup works with are listed in DESCRIBE together with its click
 * handlers, so a renamed member has to be renamed there too. The two tester buttons share one
 * static helper and differ only in the amount.
 */
#pragma once

#include "engine/text/Text.h"
#include "game/ui/gauges/Gauge.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

// Named only, as the header holds no more than a Weak to it; code that uses its members has to
// include its header.
class ToastMessageAnim;

/// Shows how full the piggy bank is, and sells it once it holds enough.
class PiggyBankPopup final : public Popup<>
{
    DESCRIBE(PiggyBankPopup, BasePopupHandler, buyButton, buttonImage, buttonText, notFullImage, fullImage, coinCount, desc,
             canBuyCoinCount, maxCoinCount, mainImage, gauge, shine, sizeUpBadge, middleRoot, middlePosXOnExpand, middlePosXOnNormal,
             testerButtons, OnClickBuy, OnClickTutorial, Add200, Add1000, ResetAll)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickBuy();
    void OnClickTutorial();

    // Only for testers.
    void Add200() { AddForTesters(200); }
    void Add1000() { AddForTesters(1000); }
    void ResetAll();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();
    Task<> ShowTutorialAsync();
    void AskForMoreCoins();
    static void AddForTesters(int count);

    Weak<Node> buyButton, shine, sizeUpBadge, middleRoot, testerButtons;
    Weak<Image> buttonImage, mainImage;
    Weak<Text> buttonText, coinCount, desc, canBuyCoinCount, maxCoinCount;
    Ref<Sprite> notFullImage, fullImage;
    Weak<Gauge> gauge;
    float middlePosXOnExpand = -32, middlePosXOnNormal = -3; // of the mark from which it can be bought
    // Unlike the fields above, it is not listed in DESCRIBE.
    Weak<ToastMessageAnim> toastMsg;
};

class PiggyBankTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(PiggyBankTutorialPopup, SequentialTutorialPopup)

public:
    void OnWillEnter() override;
};
