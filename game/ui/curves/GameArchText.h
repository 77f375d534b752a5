#pragma once

#include "game/Prelude.h"
#include "ui_framework/widgets/TextEffects.h"

/// The arch of the game's titles: steeper than the framework's.
class GameArchText : public Q7NModule::Utility::ArchText
{
    DESCRIBE(GameArchText, Q7NModule::Utility::ArchText)

public:
    GameArchText() { maxAngle = 30; }

protected:
    void Turn(TextCharacter& character, size_t index, Vector2 pivot, float angle) const override;
};
