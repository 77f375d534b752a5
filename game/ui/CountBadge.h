#pragma once

#include "engine/text/Text.h"

/// The red mark on a corner that tells how many wait: the template "Badge".
class CountBadge : public Engine::Component
{
    DESCRIBE(CountBadge, Engine::Component, number)

public:
    /// Without any it hides; with isThere it is only a mark then.
    void Show(int count, bool isThere = false);

private:
    Engine::Weak<Engine::Text> number;
};
