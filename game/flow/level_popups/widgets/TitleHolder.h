#pragma once

#include "engine/text/Text.h"

/// The title of a popup about a level.
class TitleHolder : public Engine::Component
{
    DESCRIBE(TitleHolder, Engine::Component, levelIndexText)

public:
    static std::string TitleOf(int levelIndex);

    void SetTitle(std::string titleText);
    void UpdateLevelTitle(int levelIndex) { SetTitle(TitleOf(levelIndex)); }

private:
    Engine::Weak<Engine::Text> levelIndexText;
};
