#pragma once

#include "match3/model/Entity.h"

namespace Gildrake
{

/// One choice of what a creator, a spreader, a panel or a boss makes.
struct CreatorDetail
{
    std::string name;
    Ref<Entity> entity; // a prototype
    int priority = 0; // creators offer what is above 0 by default
    std::string spriteName;
};

}
