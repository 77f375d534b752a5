#pragma once

#include "match3/model/ColorIndex.h"

namespace Gildrake
{

/// A rainbow that clears the colour of the piece it was merged with.
class IRainbowByMergeAbility
{
public:
    virtual ColorIndex Color() const = 0;
    virtual void SetColor(ColorIndex color) = 0;

protected:
    ~IRainbowByMergeAbility() = default;
};

}
