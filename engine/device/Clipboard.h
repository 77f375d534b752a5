#pragma once

#include "engine/device/Service.h"

#include <string>

namespace Engine
{

/// What the player can paste into another app.
class Clipboard
{
public:
    static Clipboard& Get() { return Service<Clipboard>::Get(); }
    virtual ~Clipboard() = default;

    virtual void SetText(const std::string& text) = 0;
};

}
