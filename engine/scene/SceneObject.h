#pragma once

#include "engine/core/Object.h"

namespace Engine
{

class Node;

/// What nodes and components have in common: an id that is never used twice, and a copy while they are being copied.
class SceneObject : public Object
{
public:
    int Id() const { return id; }

protected:
    SceneObject() : id(++lastId) {}

private:
    friend class Copier;
    static inline int lastId = 0;
    int id;
    SceneObject* copy = nullptr;
};

}
