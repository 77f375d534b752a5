#pragma once

#include <functional>
#include <string>

/// A maker's work, shown as soon as the program has started: `play --level nuts.txt`, `play --open ClearPopup`. That the player's own
/// progress stays out of it is up to whoever starts it so (sandbox/Visitor.h).
struct Preview
{
    /// These are for the start that comes, and throw when there is nothing to be shown, in words for the maker.
    static void OfLevel(const std::string& file); // a sketch or a level's JSON text; or "12", a page of the book
    static void OfScreen(const std::string& name);

    /// Plays on until the work is on the screen and at rest. If it does not come to that, the program ends with an exit code.
    static void WaitUntilShown(const std::function<void()>& playFrame);
    /// Likewise when the screen has gone again, before its picture is taken.
    static void SeeWhetherItStays();
};
