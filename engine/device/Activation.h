#pragma once

#include "engine/device/Service.h"

#include <string>

namespace Engine
{

/// How the app came to be started.
class Activation
{
public:
    static Activation& Get() { return Service<Activation>::Get(); }
    virtual ~Activation() = default;

    /// The link that opened it, which anybody may have written. Empty when the player did.
    virtual std::string Url() = 0;
};

}
