/*
 * Shows, in the popup of a failed purchase, either the part for a missing network or the one for
 * other failures.
 */
#include "game/ui/BuyResultPopups.h"

#include "engine/device/Phone.h"

using namespace Engine;

REGISTER(BuySuccessPopup)
REGISTER(BuyFailPopup)

void BuyFailPopup::OnWillEnter()
{
    const bool isOffline = Phone::Get().InternetReachability() == NetworkReachability::NotReachable;
    networkRoot->SetActive(isOffline);
    buyFailRoot->SetActive(!isOffline);
}
