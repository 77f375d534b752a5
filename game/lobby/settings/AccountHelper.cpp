#include "game/lobby/settings/AccountHelper.h"

#include "game/app/Define.h"
#include "game/app/Director.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/store/Marrowby.h"

void AccountHelper::ShowStoreRating()
{
    if (!Director::IsNetworkOK()) return;
    if (Define::IsEditor()) MessageBoxAnim::Show("Open Store", 1000, 1);
    else Q7NPlatform::Store::Marrowby::OpenStore(std::nullopt, true);
}
