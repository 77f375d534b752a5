#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"

/// Shows what giving the level up costs the player, or that it costs nothing, whatever kind of level it is (LevelLife).
class LossNotice final : public Component
{
    DESCRIBE(LossNotice, Component, picture, words)

protected:
    void OnEnabled() override;

private:
    Weak<Image> picture;
    Weak<Text> words; // may be missing
};
