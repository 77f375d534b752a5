#pragma once

#include "platform/common_db/CommonDBData.h"

namespace Q7NPlatform::CommonDB
{

/// What every ranking tells of its players.
struct PublicUser
{
    DESCRIBE_RECORD(PublicUser, userId, metaData, commonInt, commonFloat, commonString)
    std::string userId;
    Engine::Json metaData; // free data, with his team
    std::optional<DataMap<int>> commonInt; // his common user record, which may be left out
    std::optional<DataMap<float>> commonFloat;
    std::optional<DataMap<std::string>> commonString;

    bool HasCommon() const { return commonInt && commonFloat && commonString; }
    CommonDBData Common() const
    {
        return CommonDBData::Create(commonInt.value_or(DataMap<int>()), commonFloat.value_or(DataMap<float>()),
                                    commonString.value_or(DataMap<std::string>()));
    }
};

}
