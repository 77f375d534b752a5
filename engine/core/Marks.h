#pragma once

#include "engine/core/Describe.h"

namespace Engine
{

struct MarkedOperation
{
    const Mark* mark;
    const Operation* operation;
};

/// The operations that a class marks for one kind of tool: its own in the order of their marks, then its bases'.
std::vector<MarkedOperation> MarkedOperations(const Description& description, std::string_view kind);

}
