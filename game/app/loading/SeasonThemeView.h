#pragma once

#include "engine/drawing/Image.h"
#include "game/Prelude.h"

/// Dresses a screen with the game's background and logo for the season, each time it is shown.
class SeasonThemeView : public Component
{
    DESCRIBE(SeasonThemeView, Component, bg, logo)

public:
    static Ref<Sprite> GetBgSprite(); // null where the screen keeps its own
    static Ref<Sprite> GetLogoSprite();

protected:
    void OnEnabled() override;

private:
    Weak<Image> bg, logo;
};
