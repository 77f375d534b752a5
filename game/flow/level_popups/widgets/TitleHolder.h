#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

/// The title of a popup about a level.
class TitleHolder : public Component
{
    DESCRIBE(TitleHolder, Component, levelIndexText)

public:
    static std::string TitleOf(int levelIndex);

    void SetTitle(std::string titleText);
    void UpdateLevelTitle(int levelIndex) { SetTitle(TitleOf(levelIndex)); }

private:
    Weak<Text> levelIndexText;
};
