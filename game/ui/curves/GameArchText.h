#pragma once

#include "ui_framework/widgets/TextEffects.h"

/// The arch of the game's titles: steeper than the framework's, and each letter stands where it begins.
class GameArchText : public Q7NModule::Utility::ArchText
{
    DESCRIBE(GameArchText, Q7NModule::Utility::ArchText)

public:
    GameArchText() { maxAngle = 30; }

protected:
    Engine::Vector2 PlaceOf(const Engine::TextCharacter& character) const override;
    void Turn(Engine::TextCharacter& character, size_t index, Engine::Vector2 pivot, float angle) const override;
};
