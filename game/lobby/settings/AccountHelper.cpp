#include "game/lobby/settings/AccountHelper.h"

#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "game/app/Define.h"
#include "game/app/Director.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/store/Marrowby.h"

static const Engine::AtStart wipesTheStore(Engine::StartStage::BeforeSplash, AccountHelper::CheckAccountDeletion, -1001);

void AccountHelper::ShowStoreRating()
{
    if (!Director::IsNetworkOK()) return;
    if (Define::IsEditor()) MessageBoxAnim::Show("Open Store", 1000, 1);
    else Q7NPlatform::Store::Marrowby::OpenStore(std::nullopt, true);
}

void AccountHelper::CheckAccountDeletion()
{
    Engine::Store& store = Engine::Store::Main();
    if (store.GetInt(DeleteAccountKey, 0) == 0) return;
    store.DeleteAll();
    store.Save();
}
