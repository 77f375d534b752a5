#pragma once

#include "engine/core/Object.h"
#include "game/data/BoosterType.h"
#include "game/Prelude.h"

/// A lesson that lies over the screen, as the buttons below it know it. TutorialPopup is the one there is.
class ILesson
{
public:
    /// The one that runs; null without any.
    static Ptr<ILesson> Running() { return running; }
    static bool IsShowing() { return running && running->IsOpen(); }

    virtual bool IsOpen() const = 0;
    virtual bool CanClickBooster(BoosterType booster) const = 0;

protected:
    ~ILesson() = default;

    [[clang::no_destroy]] static inline Weak<ILesson> running;
};
