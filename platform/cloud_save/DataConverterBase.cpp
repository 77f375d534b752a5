/*
 * Runs a converter's two loaders, one for the device's state and one for a JSON text, and passes
 * what either gives through the same step, which sets its keys and index.
 */
#include "platform/cloud_save/DataConverterBase.h"

#include "engine/core/Guard.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Lustrane
{

using Diagnostics::Assertion, Engine::Guard, Engine::Ref;

Ref<DataObjectBase> DataConverterBase::LoadFromClientWithSetAdditionalInfo(int index)
{
    return Guard([&] { return ApplyKeyAndIndexToData(LoadFromClient(index), index); });
}

Ref<DataObjectBase> DataConverterBase::LoadFromJsonStrWithSetAdditionalInfo(std::string_view jsonStr, int index)
{
    Assertion::Check(!jsonStr.empty(), "DataConverterBase.LoadFromJsonStrWithSetAdditionalInfo jsonStr instance is null or empty");
    return Guard([&] { return ApplyKeyAndIndexToData(LoadFromJsonStr(jsonStr), index); });
}

Ref<DataObjectBase> DataConverterBase::ApplyKeyAndIndexToData(Ref<DataObjectBase> data, int index) const
{
    if (!Assertion::Check(bool(data), fmt::format("DataConverterBase : {} has given no data object", Key()))) return nullptr;
    // The index -1 leaves the converter's key bare. Index 0 does not: for a key "shop" it gives
    // "shop@0", so the first of several objects never shares a key with an only one.
    data->Key = index == OnlyIndex ? Key() : fmt::format("{0}@{1}", Key(), index);
    data->Index = index;
    data->ConverterKey = Key();
    return data;
}

}
