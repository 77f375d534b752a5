#pragma once

#include "engine/drawing/Canvas.h"
#include "game/boosters/selector/CharacterWindowView.h"
#include "game/boosters/selector/MarshSelector.h"

/// A curtain over the popup, before which a new character, his window and the chosen parts stand until the player taps.
class CharacterUnlockTutorial : public Engine::Component
{
    DESCRIBE(CharacterUnlockTutorial, Engine::Component, desc, touchHandler, canvasGenerateRoots, generatedCanvasTargetOrder, OnClick)

public:
    void SetTutorial(MarshSelector& target, std::string tutorialMessage, CharacterWindowView& view); // shows from the next frame on
    void OnClick(); // closes it, also before it has come to be shown

private:
    Engine::Task<> ShowNextFrame(Engine::Cancellation::Token token);

    Engine::Weak<Engine::Text> desc;
    Engine::Weak<Engine::Canvas> touchHandler;
    std::vector<Engine::Weak<Engine::Node>> canvasGenerateRoots;
    int generatedCanvasTargetOrder = 0; // above the curtain's

    Engine::Weak<MarshSelector> target;
    Engine::Weak<CharacterWindowView> view;
    std::vector<Engine::Lift> lifts;
    Engine::Cancellation opening;
};
