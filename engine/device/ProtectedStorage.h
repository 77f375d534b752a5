#pragma once

#include "engine/device/Service.h"

#include <optional>
#include <string>

namespace Engine
{

/// The device's place for secrets, which only this app can read. A change is on the disk when the call returns; one that cannot be
/// made throws, and so does a value that is there but cannot be read.
class ProtectedStorage
{
public:
    static ProtectedStorage& Get() { return Service<ProtectedStorage>::Get(); }
    virtual ~ProtectedStorage() = default;

    virtual std::optional<std::string> Read(const std::string& key) = 0;
    virtual void Write(const std::string& key, const std::string& value) = 0;
    virtual void Remove(const std::string& key) = 0;
};

}
