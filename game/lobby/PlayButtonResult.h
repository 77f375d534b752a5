#pragma once

/// What a ready popup answers.
struct PlayButtonResult
{
    bool goToLevel = false;
    int levelIndex = 0;
};
