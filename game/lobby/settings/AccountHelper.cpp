#include "game/lobby/settings/AccountHelper.h"

#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "game/app/Define.h"
#include "game/app/Director.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/ads/AdManager.h"
#include "platform/store/Marrowby.h"

static const Engine::AtStart wipesTheStore(Engine::StartStage::BeforeSplash, AccountHelper::CheckAccountDeletion, -1001);

void AccountHelper::ShowStoreRating()
{
    if (!Director::IsNetworkOK()) return PopupUtility::Show<NoConnectionPopup>();
    if (Define::IsEditor()) return void(MessageBoxAnim::Show("Open Store", 1000, 1));
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    Q7NPlatform::Store::Marrowby::OpenStore(std::nullopt, true);
}

void AccountHelper::CheckAccountDeletion()
{
    Engine::Store& store = Engine::Store::Main();
    if (store.GetInt(DeleteAccountKey, 0) == 0) return;
    store.DeleteAll();
    store.Save();
}
