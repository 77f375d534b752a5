#pragma once

#include "match3/model/IPlayGameController.h"

namespace Custom
{

/// A mission's entity that knows whether it is really gone for good: more of it may still come out of something else.
class ICheckEliminated
{
public:
    virtual bool IsEliminated(const Gildrake::IPlayGameController& controller) const = 0;

protected:
    ~ICheckEliminated() = default;
};

}
