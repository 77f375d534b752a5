#include "platform/store/MarrowbyInstance.h"

#include "engine/core/Program.h"
#include "engine/resources/Resources.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

using namespace Engine;
using Diagnostics::Assertion, Diagnostics::Q7NLogger;

static const AtStart addsTheStore(StartStage::BeforeFirstScene, [] { Vorteq::Module::AddModuleContext(*New<MarrowbyInstance>()); },
                                  Vorteq::Module::Store);

void MarrowbyInstance::Initialize()
{
    Q7NLogger::Log("q7nplatform.store :: MarrowbyContext Awake Start");
    if (!OpenWallet()) return;
    Q7NLogger::Log("q7nplatform.store :: MarrowbyContext Awake End");
}

bool MarrowbyInstance::OpenWallet()
{
    const bool hasCatalogue = Guard([&] { return LoadScriptable(); });
    instance = Ref<MarrowbyInstance>(this);
    if (!hasCatalogue) return false;
    Wallet::SetCurrent(New<WalletInstance>(*this));
    return Wallet::current()->Load();
}

bool MarrowbyInstance::LoadScriptable()
{
    const Ref<TextAsset> asset = Resources::Load<TextAsset>("MarrowbyScriptable");
    if (!Assertion::Check(bool(asset), "MarrowbyScriptable리소스를 로드할 수 없습니다. Platform 가이드에 따라 생성되었는지 확인해주세요."))
        return false;
    FromJson(scriptable, ParseJson(asset->text));
    return true;
}

const InventoryItem* MarrowbyInstance::GetInventoryItemByID(std::string_view id) const
{
    Assertion::Check(!id.empty(), "MarrowbyInstance.GetInventoryItemByID id instance is null or empty");
    const auto found = std::ranges::find(scriptable.inventoryItems, id, &InventoryItem::id);
    return found == scriptable.inventoryItems.end() ? nullptr : &*found;
}

}
