#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::RemoteConfig
{

NAMED_ENUM(ValueSource, DefaultValue, RemoteValue, StaticValue)

struct ConfigValue
{
    std::string StringValue;
    ValueSource Source = ValueSource::DefaultValue;

    // A text that is none of these logs an error and gives 0 or false.
    int64_t LongValue() const;
    double DoubleValue() const; // "1,234.5e3", in every country
    bool BoolValue() const;

    std::string ToString() const { return fmt::format("ConfigValue[{}-{}]", StringValue, Engine::NameOf(Source)); }
};

}
