#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

/// The red mark on a corner that tells how many wait: the template "Badge".
class CountBadge : public Component
{
    DESCRIBE(CountBadge, Component, number)

public:
    /// Without any it hides; with isThere it is only a mark then.
    void Show(int count, bool isThere = false);

private:
    Weak<Text> number;
};
