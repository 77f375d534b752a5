#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"

namespace Q7NModule::VQPool
{

NAMED_ENUM(RECYCLE_STATE, ABANDONED, // given back, in its pool from the next frame on
           PREPARED, // idle
           OCCUPIED // in use
)

/// On the root of every template that a pool copies. Derive from it to react when a copy is taken or given back.
class Recycler : public Engine::Component
{
    DESCRIBE(Recycler, Component)

public:
    RECYCLE_STATE State = RECYCLE_STATE::PREPARED;
    std::string itemName; // under which it was taken

    virtual bool IsRecyclable() const; // false keeps an idle copy from being taken
    virtual void Release(); // given back
    virtual void Reset(); // taken
    bool IsPrepared() const { return State == RECYCLE_STATE::PREPARED && IsRecyclable(); }
};

}
