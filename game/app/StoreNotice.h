#pragma once

#include "engine/text/Text.h"
#include "game/Prelude.h"

/// Tells the player that his progress cannot be read or kept. It lies over everything and needs nothing of the game, which may not have
/// begun.
class StoreNotice : public Component
{
    DESCRIBE(StoreNotice, Component, descText, buttonText, backdrop, OnClickButton)

public:
    /// Ends at once when the store was read. Otherwise the notice stands, and the store is tried every second, until it is.
    static Task<> UntilRead();

    /// While the game runs: tells of a store that was damaged, and each time that the disk begins to refuse it.
    static Task<> Watch();

    void OnClickButton();

private:
    static Ref<StoreNotice> Show(const char* key);

    Weak<Text> descText, buttonText;
    Weak<Node> backdrop; // with a camera, for the time before the first scene
};
