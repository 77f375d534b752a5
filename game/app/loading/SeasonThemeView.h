#pragma once

#include "engine/drawing/Image.h"

/// Dresses a screen with the game's background and logo for the season, each time it is shown.
class SeasonThemeView : public Engine::Component
{
    DESCRIBE(SeasonThemeView, Component, bg, logo)

public:
    static Engine::Ref<Engine::Sprite> GetBgSprite(); // null where the screen keeps its own
    static Engine::Ref<Engine::Sprite> GetLogoSprite();

protected:
    void OnEnabled() override;

private:
    Engine::Weak<Engine::Image> bg, logo;
};
