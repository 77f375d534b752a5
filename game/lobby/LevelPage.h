#pragma once

#include "game/app/Page.h"
#include "game/lobby/LevelPageParameters.h"

/// The lobby, from which every level starts and to which it returns.
class LevelPage : public Page<std::optional<LevelPageParameters>>
{
    DESCRIBE(LevelPage, CustomPageHandler, OnClickPlay)

public:
    void OnClickPlay();
};
