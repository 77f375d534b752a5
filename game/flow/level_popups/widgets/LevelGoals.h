#pragma once

#include "engine/text/Text.h"
#include "game/levels/PlayPageParam.h"

class MissionsHolder;

/// What a level that has not begun asks for, and with how many moves.
class LevelGoals : public Component
{
    DESCRIBE(LevelGoals, Component, missions, movesText)

public:
    void Show(const Custom::PlayPageParam& level);
    void Clear(); // before its popup goes

private:
    Weak<MissionsHolder> missions;
    Weak<Text> movesText;
};
