#pragma once

#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"

namespace Q7NPlatform::Lustrane
{

/// One piece of the player's state on its way to the cloud or from it. Its converter fills in the three members.
class DataObjectBase : public Engine::Object
{
public:
    std::string Key; // the converter's, with "@3" behind it for the index 3
    std::string ConverterKey;
    int Index = 0; // -1 for a converter's only object

    virtual std::string ToJsonStr() const = 0;
};

using DataObjects = Engine::OrderedMap<std::string, Engine::Ref<DataObjectBase>>; // by Key

/// Turns one kind of state into data objects and back.
class DataConverterBase : public Engine::Object
{
public:
    static constexpr int OnlyIndex = -1;

    virtual std::string Key() const = 0;
    virtual bool IsReadyToSync() const = 0; // its state may be read and written
    virtual Engine::Ref<DataObjectBase> LoadFromClient(int index) = 0;
    virtual void ClearDataBeforeSaveToClient(const DataObjects& serverDataObjects) = 0;
    virtual void SaveToClient(const DataObjectBase& data) = 0;
    /// This is the place to refuse a text: what it gives must be fit to be written whole.
    virtual Engine::Ref<DataObjectBase> LoadFromJsonStr(std::string_view jsonStr) = 0;
    virtual std::vector<int> GetAllClientDataIndices() const { return {OnlyIndex}; }

    // What callers use: the object has its keys. A failure is logged and gives null.
    Engine::Ref<DataObjectBase> LoadFromClientWithSetAdditionalInfo(int index);
    Engine::Ref<DataObjectBase> LoadFromJsonStrWithSetAdditionalInfo(std::string_view jsonStr, int index);

private:
    Engine::Ref<DataObjectBase> ApplyKeyAndIndexToData(Engine::Ref<DataObjectBase> data, int index) const;
};

}
