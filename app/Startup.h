#pragma once

/// The game's start and end, as the program and the tests both go through them. A window, if there is to be one, is opened before and
/// closed afterwards.
struct Startup
{
    /// The first scene comes with the next frames. While the player's store cannot be read, he is told so and the start waits.
    static void Begin();
    static void End();
};
