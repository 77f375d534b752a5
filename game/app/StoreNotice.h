#pragma once

#include "engine/text/Text.h"

/// Tells the player that his progress cannot be read or kept. It lies over everything and needs nothing of the game, which may not have
/// begun.
class StoreNotice : public Engine::Component
{
    DESCRIBE(StoreNotice, Engine::Component, descText, buttonText, backdrop, OnClickButton)

public:
    /// Ends at once when the store was read. Otherwise the notice stands, and the store is tried every second, until it is.
    static Engine::Task<> UntilRead();

    /// While the game runs: tells of a store that was damaged, and each time that the disk begins to refuse it.
    static Engine::Task<> Watch();

    void OnClickButton();

private:
    static Engine::Ref<StoreNotice> Show(const char* key);

    Engine::Weak<Engine::Text> descText, buttonText;
    Engine::Weak<Engine::Node> backdrop; // with a camera, for the time before the first scene
};
