#include "game/economy/shop/store/BuyResultPopups.h"

#include "game/app/Director.h"

using namespace Engine;

REGISTER(BuySuccessPopup)
REGISTER(BuyFailPopup)

void BuyFailPopup::OnWillEnter()
{
    const bool isOffline = !Director::IsNetworkOK();
    networkRoot->SetActive(isOffline);
    buyFailRoot->SetActive(!isOffline);
}
